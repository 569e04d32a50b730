import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap, Router } from '@angular/router';
import { CarfaxService } from '#core/clients/carfax.service';
import { OwnerSearchService } from '#core/clients/owner-search.service';
import type { Owner } from '#model/owner';
import type { PageEnd } from '#model/page';
import { emptyFilter } from './owner-filter';
import { OwnerVehiclesComponent } from './owner-vehicles.component';

const customers = (...ids: number[]) =>
  ids.map((id) => ({ id, nameLast: `Diaz${id}`, phone: `1555000000${id}`, vehicles: [{ id: id * 10 }] }) as Owner);
const fullPage = (first: number) => [
  {
    ...customers(first)[0],
    vehicles: Array.from({ length: 20 }, (_, index) => ({ id: first * 100 + index })),
    place: 'the twentieth',
  } as Owner & PageEnd,
];
const firstPage = { page: 0, pageSize: 20 };
const refused = { status: 'ERROR', type: 'X', code: 'X', message: 'No' };

describe('OwnerVehiclesComponent', () => {
  const service = {
    search: vi.fn(),
    getVehicleRepairs: vi.fn(),
    getOwnerVehiclesAutoComplete: vi.fn(),
    getOwnerPhoneAutoCompleteFormat: vi.fn(),
  };
  const carfax = { getCarfaxIntegration: vi.fn() };

  async function open(query: Record<string, string> = {}) {
    TestBed.configureTestingModule({
      providers: [
        { provide: OwnerSearchService, useValue: service },
        { provide: CarfaxService, useValue: carfax },
        { provide: ActivatedRoute, useValue: { snapshot: { queryParamMap: convertToParamMap(query) } } },
      ],
    });
    const navigate = vi.spyOn(TestBed.inject(Router), 'navigate').mockResolvedValue(true);
    const fixture = TestBed.createComponent(OwnerVehiclesComponent);
    await fixture.whenStable();
    const element: HTMLElement = fixture.nativeElement;
    const act = async (work: () => void) => {
      work();
      await fixture.whenStable();
    };
    return {
      navigate,
      element,
      names: () =>
        [...element.querySelectorAll('tbody td.name')].map(({ textContent }) => textContent.trim()).filter(Boolean),
      click: (selector: string) => act(() => element.querySelector<HTMLElement>(selector)!.click()),
      type: (place: number, text: string) =>
        act(() => {
          const field = element.querySelectorAll<HTMLInputElement>('.filters input')[place];
          field.value = text;
          field.dispatchEvent(new Event('input'));
        }),
      submit: () => act(() => element.querySelector('form')!.dispatchEvent(new Event('submit', { cancelable: true }))),
    };
  }

  beforeEach(() => {
    vi.resetAllMocks();
    vi.stubGlobal('matchMedia', () => ({ matches: false, addListener: vi.fn(), removeListener: vi.fn() }));
    localStorage.clear();
    service.search.mockResolvedValue(customers(1, 2));
    carfax.getCarfaxIntegration.mockResolvedValue(null);
  });

  it('searches with the digits of the phone, and keeps the search as it was typed', async () => {
    const { type, submit, names } = await open();
    expect(names()).toEqual(['Diaz1', 'Diaz2']);
    service.search.mockResolvedValue(customers(3));
    await type(1, '(555) 000-0003');
    await submit();
    expect(service.search).toHaveBeenLastCalledWith(
      { ...emptyFilter, ownerPhone: '5550000003' },
      0,
      'NO_SORT',
      firstPage,
    );
    expect(names()).toEqual(['Diaz3']);
    expect(JSON.parse(localStorage.getItem('ownersSearchData')!).dataFilter.ownerPhone).toBe('(555) 000-0003');
  });

  it('goes on where the shown rows end, after a failure too, whatever was typed since', async () => {
    const { type, submit, click, names, element } = await open();
    service.search.mockResolvedValueOnce(fullPage(3));
    await type(0, 'Diaz');
    await submit();
    await type(0, 'Nobody');
    service.search.mockRejectedValueOnce(refused);
    await click('kvx-show-more button');
    service.search.mockResolvedValueOnce(customers(4));
    await click('kvx-show-more button');
    const asked = service.search.mock.calls
      .slice(1)
      .map(([{ ownerNameLast }, , , { after }]) => [ownerNameLast, after]);
    expect(asked).toEqual([
      ['Diaz', undefined],
      ['Diaz', 'the twentieth'],
      ['Diaz', 'the twentieth'],
    ]);
    expect(names()).toEqual(['Diaz3', 'Diaz4']);
    expect(element.querySelector('kvx-show-more')!.classList).toContain('out');
  });

  it('hands what was searched for in vain to a new customer', async () => {
    service.search.mockResolvedValue([]);
    const { type, click, navigate } = await open();
    await type(5, '1HGCM82633A004352');
    await click('.add');
    const unknown = { vehicleVin: '1HGCM82633A004352', ownerPhone: null, licensePlate: null };
    expect(JSON.parse(localStorage.getItem('unknownVehicle')!)).toEqual(unknown);
    expect(navigate).toHaveBeenCalledExactlyOnceWith(['/main/addOwnerVehicle', 0]);
  });

  it('comes from a repair order with the repairs of its vehicle, and opens a record from outside', async () => {
    localStorage.setItem('ownersSearchData', '{"dataFilter":{"ownerPhone":"15550000002","ownerNameFirst":null}}');
    carfax.getCarfaxIntegration.mockResolvedValue({ status: 'ACTIVE' });
    const record = { id: 5, status: 'CF', description: 'Brakes;Tires', timeEnded: Date.UTC(2026, 4, 6, 12), items: [] };
    service.getVehicleRepairs.mockResolvedValue([record]);
    const { element, click, navigate } = await open({ vehicleId: '20', isFromRepair: 'true' });
    const search = { ...emptyFilter, ownerPhone: '15550000002' };
    expect(service.search).toHaveBeenCalledExactlyOnceWith(search, 0, 'NO_SORT', firstPage);
    expect(service.getVehicleRepairs).toHaveBeenCalledExactlyOnceWith(20, true);
    expect(element.querySelector('.repair')!.textContent).toMatch(/05-06-2026\s*CARFAX: Brakes, Tires/);

    await click('.repair .description');
    expect(JSON.parse(localStorage.getItem('carfaxRepair')!)).toEqual({ ...record, description: 'Brakes, Tires' });
    expect(JSON.parse(localStorage.getItem('carfaxVehicle')!).id).toBe(20);
    expect(navigate).toHaveBeenCalledExactlyOnceWith(['/main/repair'], { queryParams: { isCarfax: true } });
  });
});
