import type { Worker } from '#model/worker';
import { LocalStorageService } from './local-storage.service';

const worker = (id: number, shopId: number) => ({ id, shopId }) as Worker;
const searchFor = (repairId: number) => ({ isFromRepair: true, repairId });

let storage: LocalStorageService;
/** What each tab keeps for itself. */
let tabs: Record<string, Record<string, string>>;
let tab: string;

function turnTo(name: string): void {
  tabs[tab] = { ...sessionStorage };
  tab = name;
  sessionStorage.clear();
  Object.assign(sessionStorage, tabs[tab]);
}

beforeEach(() => {
  localStorage.clear();
  sessionStorage.clear();
  [tabs, tab] = [{}, 'first'];
  storage = new LocalStorageService();
  storage.setWorker(worker(1, 7));
});

it('lets each tab go on with its own order, and a new one with the latest', () => {
  storage.setPartParams(searchFor(10));
  turnTo('second');
  storage.setPartParams(searchFor(20));
  expect(storage.getSelectBarcodePart()).toBeNull();
  turnTo('first');
  expect(storage.getPartParams()).toEqual(searchFor(10));
  storage.removePartParams();
  storage.setSelectBarcodePart({ partNumber: 'BX-1', manufacturerId: null, manufacturerName: null });
  turnTo('second');
  expect([storage.getPartParams(), storage.getSelectBarcodePart()]).toEqual([searchFor(20), null]);
  storage.setPartParams(searchFor(30));
  turnTo('first');
  expect(storage.getPartParams()).toBeNull();
  turnTo('third');
  expect(storage.getPartParams()).toEqual(searchFor(30));
});

it.each([
  { next: worker(1, 7), finds: ['mi', 'customers', 'part'] },
  { next: worker(2, 7), finds: ['mi'] },
  { next: worker(3, 8), finds: [] },
])('shows worker $next.id of shop $next.shopId only what is theirs', ({ next, finds }) => {
  storage.setDistanceUnit('mi');
  storage.saveString('ownersSearchData', 'customers');
  storage.saveString('setPartParams', 'part');
  storage.setDontShowDialog({ tip: true });
  storage.setWorker(next);
  const found = ['distanceUnit', 'ownersSearchData', 'setPartParams'].map((key) => storage.getString(key));
  expect(found.filter(Boolean)).toEqual(finds);
  expect(storage.getDontShowDialog()).toEqual({ tip: true });
});
