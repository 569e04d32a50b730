import type { DeviceFilter, DeviceInfo } from '#model/device';
import { denied } from '../frame/failure.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { deviceTable } from '../tables/device.ts';

const filters = ['workerId', 'appType', 'hardwareVersion', 'platform'] as const satisfies (keyof DeviceFilter)[];

const resource: Resource = ({ post, put, store }) => {
  const devices = store.open(deviceTable);

  function save(call: Call): DeviceInfo {
    // What a device says of itself is only shown.
    const { id: known, ...body } = call.body() as DeviceInfo;
    const { shopId } = call;
    const networkIp = call.reply.request.ip;
    if (!known) return devices.insert({ ...body, networkIp, shopId, workerId: call.worker.id });
    const { id, workerId } = call.own(deviceTable, known);
    if (workerId !== call.worker.id) throw denied();
    return devices.merge({ ...body, id, networkIp, shopId, workerId });
  }
  post('/device', 'ANY_WORKER', save);
  put('/device', 'ANY_WORKER', save);

  post('/device/search', 'ANY_WORKER', (call) => {
    const filter = call.filter<DeviceFilter>();
    // The settings call the phones' app by its former name. Browsers sign in as the app, too.
    const isCarried = filter.appType === 'SHOP-CELL';
    if (isCarried) filter.appType = 'SHOP-APP';
    const asked = filters.filter((field) => filter[field] != null).map((field) => [field, filter[field]]);
    return devices
      .find({ shopId: call.shopId, ...Object.fromEntries(asked) })
      .filter(({ hardware }) => !isCarried || hardware !== 'DESKTOP');
  });
};
export default resource;
