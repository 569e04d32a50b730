/*
 * Works out a labor time for one job on a vehicle described by year, make and model, with the
 * settings of the caller's shop, and sends it as a list of one.
 */
import type { LaborTime, LaborTimeRequest } from '#model/labor';
import type { Resource } from '../frame/resource.ts';
import { exampleTime, laborSettings } from '../rules/labor-times.ts';
import { ShopConfigs } from '../rules/shop-configs.ts';

const resource: Resource = ({ post, store, secrets }) => {
  const configs = new ShopConfigs({ store, secrets });

  post('/estimate/labor/example/byKey', 'ANY_WORKER', (call): LaborTime[] => {
    const { keyTitle, vehicleYear, vehicleMake, vehicleModel } = call.body<Partial<LaborTimeRequest>>();
    // Missing names become empty texts and a year of zero becomes null.
    const vehicle = {
      modelYear: Number(vehicleYear) || null,
      modelMake: String(vehicleMake ?? ''),
      modelName: String(vehicleModel ?? ''),
      modelTrim: '',
    };
    return [{ hours: exampleTime(String(keyTitle), vehicle, laborSettings(configs, call.shopId)) }];
  });
};
export default resource;
