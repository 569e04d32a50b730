import { TestBed } from '@angular/core/testing';
import type { ShopConfig } from '#model/shop-config';
import { HttpService } from '../http/http.service';
import { PermissionService } from '../permission/permission.service';
import { ShopConfigService } from './shop-config.service';

describe('ShopConfigService', () => {
  let records: ShopConfig[];
  let reads: number;
  let configs: ShopConfigService;

  beforeEach(() => {
    records = [];
    reads = 0;
    const http: Partial<HttpService> = {
      get: async <T>() => {
        reads++;
        return structuredClone(records) as T;
      },
      post: async <T>(_path: string, body: unknown) => {
        records.push({ ...(body as ShopConfig), id: records.length + 1 });
        return records.at(-1) as T;
      },
      put: async <T>(_path: string, body: unknown) => {
        const record = records.find(({ id }) => id === (body as ShopConfig).id);
        if (!record) throw new Error('no such record');
        return Object.assign(record, body) as T;
      },
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: HttpService, useValue: http },
        { provide: PermissionService, useValue: { canUpdate: () => true } },
      ],
    });
    configs = TestBed.inject(ShopConfigService);
  });

  it('keeps one record of a setting that several save at once, and the last value', async () => {
    await Promise.all([
      configs.findConfigByParamName('OEM', 'OFF', 'ESTIMATE'),
      configs.save('ESTIMATE', 'OEM', 'A'),
      configs.setConfigByParamName('OEM', 'B', 'ESTIMATE'),
      configs.save('ESTIMATE', 'OEM', 'C'),
    ]);
    expect(records.map(({ paramValue }) => paramValue)).toEqual(['C']);
  });

  it('saves after a save that failed', async () => {
    vi.spyOn(configs, 'create').mockRejectedValueOnce(new Error('no connection'));
    const failing = configs.save('ESTIMATE', 'OEM', 'A');
    const next = configs.save('ESTIMATE', 'OEM', 'B');
    await expect(failing).rejects.toThrow('no connection');
    expect(await next).toMatchObject({ paramValue: 'B' });
  });

  it('takes nothing of one shop over to the next', async () => {
    await configs.save('CREADER.1', 'MODEL_PAYMENT_TYPE', 'SQUARE');
    await configs.findByAppArea('CREADER.1');
    const readBefore = reads;
    await configs.findByAppArea('CREADER.1');
    expect(reads).toBe(readBefore);

    configs.clear();
    records = [];
    expect((await configs.findByAppArea('CREADER.1')).areaValues).toEqual([]);
    await configs.save('CREADER.1', 'MODEL_PAYMENT_TYPE', 'CLOVER');
    expect(records).toHaveLength(1);
  });
});
