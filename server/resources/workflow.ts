import type { WorkflowStepConfig, WorkflowStepState } from '#model/workflow';
import { AppSection } from '#model/worker';
import { notFound } from '../frame/failure.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { Repairs, repairTable } from '../rules/repairs.ts';
import { Workflow } from '../rules/workflow.ts';

const resource: Resource = ({ get, put, store, secrets }) => {
  const workflow = new Workflow(store);
  const repairs = new Repairs({ store, secrets });
  const repairRecords = store.open(repairTable);

  get('/shop/:shopId/workflow/config', (call) => workflow.configsOf(call.ownShop()));

  put('/workflow/config', { right: [AppSection.CONFIGURATIONS, 'myUpdate'] }, (call) => {
    const body = call.body<Partial<WorkflowStepConfig>>();
    const config = workflow.configsOf(call.shopId).find(({ id }) => id === Number(body.id));
    if (!config) throw notFound();
    return workflow.updateConfig(config, body);
  });

  const stepsOf = (call: Call, repairId: unknown) =>
    workflow.stepsOf(call.own(repairRecords, repairId), repairs.itemsOf(Number(repairId)));

  get('/repair/:id/workflow', (call) => stepsOf(call, call.id()));
  // The repair page asks with a slash too many.
  get('/repair/:id//workflow', (call) => stepsOf(call, call.id()));

  put('/workflow', { right: [AppSection.QUOTAS_AND_REPAIRS, 'myUpdate'] }, (call) => {
    const body = call.body<Partial<WorkflowStepState>>();
    const repairId = workflow.repairIdOf(body.id);
    const former = stepsOf(call, repairId).find(({ id }) => id === Number(body.id))!;
    workflow.updateStep(former, body);
    return stepsOf(call, repairId);
  });
};
export default resource;
