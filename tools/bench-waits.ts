import { monitorEventLoopDelay } from 'node:perf_hooks';
import type { startTestServer } from '../server/testing.ts';

type Server = Awaited<ReturnType<typeof startTestServer>>;
type Worker = Awaited<ReturnType<Server['signIn']>>;

const ROUNDS = 5;
const YEAR = 365 * 86_400_000;

/** How long others wait at most, in milliseconds, while somebody asks: the server works in this very process. */
export async function* benchWaits(address: string, grace: Worker): AsyncGenerator<[name: string, times: number[]]> {
  const headers = { pubtoken: grace.token!, cookie: 'XSRF-TOKEN=x', 'x-xsrf-token': 'x' };
  const post = (path: string, body: object) =>
    fetch(`${address}/deze-ravo${path}`, {
      method: 'POST',
      headers: { ...headers, 'content-type': 'application/json' },
      body: JSON.stringify(body),
    });
  const get = (path: string) => fetch(`${address}/deze-ravo${path}`, { headers });
  const [startTimeEpoch, endTimeEpoch] = [Date.now() - 3 * YEAR, Date.now()];
  const period = { startTimeEpoch, endTimeEpoch };
  const statement = `ownerId=5000&startTimeEpoch=${startTimeEpoch}&endTimeEpoch=${endTimeEpoch}`;
  const { id, shopId } = grace.worker;

  await grace.send('PUT', '/worker', { id, email: 'grace@northside.example' });
  await post('/report/send/accountingData', { ...period, type: 'quickbook' });
  const [, file] = /href="([^"]*report-file[^"]+)/.exec(await (await fetch(`${address}/outbox`)).text())!;

  const questions: Record<string, () => Promise<Response>> = {
    "a worker's open work": () => get(`/worker/${id}/openWork`),
    "a customer's statement": () => get(`/report/statement?${statement}`),
    'orders to tax': () => get('/shop/ordersToTax?taxLabor=0&taxParts=0'),
    'the accounting file': () => fetch(file),
    'orders by number': () =>
      post(`/shop/${shopId}/process/repairs?pageSize=20`, { repairStatus: 'F', invoice: '1234' }),
    "a part order's repairs": () => get('/repair/getByOrderId?orderId=120'),
    'the financial table': () => post('/report/financialTable', period),
  };
  const delay = monitorEventLoopDelay({ resolution: 1 });
  for (const [name, ask] of Object.entries(questions)) {
    const times: number[] = [];
    for (let round = 0; round < ROUNDS; round++) {
      delay.enable();
      const answer = await ask();
      await answer.arrayBuffer();
      // What came last is counted with the next turn.
      await new Promise((resolve) => setTimeout(resolve, 5));
      delay.disable();
      if (!answer.ok) throw new Error(`The question for ${name} answered ${answer.status}`);
      times.push(delay.max / 1e6);
      delay.reset();
    }
    yield [name, times];
  }
}
