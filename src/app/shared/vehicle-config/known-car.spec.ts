import type { DestroyRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { RefVehicleService } from '#core/clients/ref-vehicle.service';
import { VehicleService } from '#core/clients/vehicle.service';
import { PermissionService } from '#core/permission/permission.service';
import type { RefVehicle } from '#model/vehicle';
import { DialogService } from '../dialog/dialog.service';
import { KnownCarService } from './known-car.service';

const carWith = (id: number, engineSize: string, transmissionType: string) =>
  ({ id, engineConfiguration: 'I', engineCylinders: '4', engineSize, transmissionType }) as RefVehicle;
const cars = [carWith(1, '1.5', 'A'), carWith(2, '1.5', 'C'), carWith(3, '2.0', 'A')];
const named = { modelYear: 2017, modelMake: 'Chevrolet', modelName: 'Malibu', modelTrim: 'LT' };
const screen = () => ({}) as DestroyRef;

/** Answers with the first car of those it was asked about. */
const ask = vi.fn(async (_, { inputs }: { inputs: { dataConfig: RefVehicle[] } }) => inputs.dataConfig[0]);
const offered = () => ask.mock.lastCall![1].inputs.dataConfig.map(({ id }) => id);

beforeEach(() => {
  localStorage.clear();
  sessionStorage.clear();
  ask.mockClear();
  TestBed.configureTestingModule({
    providers: [
      { provide: RefVehicleService, useValue: { getPreVehicles: async () => cars, getFitting: async () => cars } },
      { provide: DialogService, useValue: { open: ask } },
    ],
  });
});

it('asks once which car it is, and anew only on the screen that wants another one', async () => {
  const service = TestBed.inject(KnownCarService);
  ask.mockResolvedValueOnce(cars[1]);
  const labor = screen();
  expect(await service.find(named, labor)).toEqual({ car: cars[1], count: 3 });
  expect(await service.find(named, screen())).toEqual({ car: cars[1], count: 3 });
  expect(ask).toHaveBeenCalledOnce();
  expect((await service.find(named, labor)).car).toBe(cars[0]);
  expect(offered()).toEqual([1, 2, 3]);
});

it("does not ask what the record of a customer's car says", async () => {
  const service = TestBed.inject(KnownCarService);
  service.remember(named, { engineSize: '1.5', engineCylinders: '', transmissionType: 'C' });
  expect((await service.find(named, screen())).car).toBe(cars[1]);
  service.remember({ ...named, modelTrim: 'LS' }, { engineSize: '1.5', transmissionType: 'C' });
  await service.find(named, screen());
  expect(offered()).toEqual([1, 2]);
});

it.each([
  ['2.0', cars[2], undefined],
  ['1.5', cars[0], [1, 2]],
  ['3.6', cars[0], [1, 2, 3]],
])('goes by the engine that was named with the car: %s', async (size, expected, asked) => {
  localStorage.setItem('engineInput', JSON.stringify({ size, configuration: 'i', cylinders: '4' }));
  expect((await TestBed.inject(KnownCarService).find(named, screen())).car).toBe(expected);
  expect(ask.mock.lastCall && offered()).toEqual(asked);
});

it.each([
  ['notes', true, { vehicleId: 7 }, 1],
  ['only looks by', false, { vehicleId: 7, refVehicleId: 2 }, 0],
])("%s what somebody says of a customer's car", async (_, mayNote, expected, notes) => {
  const updateVehicle = vi.fn(async (car: object) => car);
  TestBed.overrideProvider(VehicleService, { useValue: { updateVehicle } });
  TestBed.overrideProvider(PermissionService, { useValue: { has: () => mayNote } });
  ask.mockResolvedValueOnce(cars[1]);
  expect(await TestBed.inject(KnownCarService).settle(7, screen())).toEqual(expected);
  expect(updateVehicle).toHaveBeenCalledTimes(notes);
});
