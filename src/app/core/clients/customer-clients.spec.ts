import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import type { OwnerVehiclesFilter } from '#model/owner';
import { OwnerSearchService } from './owner-search.service';
import { OwnerService } from './owner.service';
import { vehicleListQuery } from './vehicle-query';
import { VehicleService } from './vehicle.service';

describe('customer and vehicle clients', () => {
  let server: HttpTestingController;

  beforeEach(() => {
    localStorage.clear();
    TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
    server = TestBed.inject(HttpTestingController);
  });
  afterEach(() => server.verify());

  it('sends nothing and answers nothing without the right', async () => {
    const owners = TestBed.inject(OwnerService);
    await expect(owners.addOwner({ nameLast: 'Diaz' }, true)).resolves.toBeUndefined();
    await expect(owners.checkOwnerForDelete(7)).resolves.toBeUndefined();
  });

  it.each([
    [undefined, 0, '?sortBy=NO_SORT&page=0'],
    ['{"code":"LAST_NAME_ASC","icon":"","label":""}', 2, '?sortBy=LAST_NAME_ASC&page=2'],
    ['NO_SORT', 1, '?sortBy=NO_SORT&page=1'],
    ['NO_SORT', -1, ''],
  ])('searches customers in the stored order %s, page %i', (stored, page, query) => {
    if (stored) localStorage.setItem('ownersSearchSortDirection', stored);
    void TestBed.inject(OwnerSearchService).getOwners({} as OwnerVehiclesFilter, page);
    expect(server.expectOne({ method: 'POST' }).request.urlWithParams).toBe(`/owner/ownerVehicles${query}`);
  });

  it('suggests phones as they are read, and nothing when the server fails', async () => {
    const search = TestBed.inject(OwnerSearchService);
    const pairs = [
      { key: 'phone', value: '555' },
      { key: 'shopId', value: 4 },
    ];
    const phones = search.getOwnerPhoneAutoCompleteFormat('owner/phonesForShop', pairs);
    server.expectOne('/owner/phonesForShop?phone=555&shopId=4').flush(['15551234567']);
    await expect(phones).resolves.toEqual(['(555) 123-4567']);

    const failed = search.getOwnerVehiclesAutoComplete('owner/lastNames', []);
    server.expectOne('/owner/lastNames').flush(null, { status: 500, statusText: 'broken' });
    await expect(failed).resolves.toEqual([]);
  });

  it('keeps typed text from changing the request', () => {
    const vehicles = TestBed.inject(VehicleService);
    void vehicles.getVehiclesByLicensePlate('A&onlyDb=true#+', 'CA');
    void vehicles.getVehicleByVin('../owner/7?');
    const { urlWithParams } = server.expectOne(({ params }) => params.get('plate') === 'A&onlyDb=true#+').request;
    expect(urlWithParams).toContain('plate=A%26onlyDb=true%23%2B&state=CA&onlyDb=false');
    server.expectOne('/vehicle/..%2Fowner%2F7%3F/findByVin');
  });

  it.each([
    ['Toy', 'make', { make: 'Toy' }],
    [{ modelYear: 2015, modelMake: 'Honda' }, 'model', { year: 2015, make: 'Honda' }],
    [{ modelMake: 'Honda', modelName: 'Civic', modelTrim: 'LX' }, 'trim', { make: 'Honda' }],
    [
      { modelYear: 2015, modelMake: 'Honda', modelName: 'Civic', modelTrim: 'LX', engineObject: { size: '1.8' } },
      'trim',
      { year: 2015, make: 'Honda', model: 'Civic', trim: 'LX', engineSize: '1.8' },
    ],
  ] as [Parameters<typeof vehicleListQuery>[0], Parameters<typeof vehicleListQuery>[1], object][])(
    'asks for the list of %o (%s)',
    (input, field, query) => {
      expect(vehicleListQuery(input, field)).toEqual(query);
    },
  );
});
