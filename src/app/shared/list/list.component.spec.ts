import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { Reach } from '#core/http/reach';
import { injectPages } from '#core/pages';
import type { PageQuery } from '#model/page';
import type { Column } from './column';
import { ListSlotDirective } from './list-slot.directive';
import { ListComponent } from './list.component';

interface Order {
  id: number;
  maker: string;
  status: string;
}
interface Filter {
  maker: string;
  status: string;
}

const load = vi.fn<(filter: Filter, page: PageQuery) => Promise<Order[]>>();

@Component({
  imports: [ListComponent, ListSlotDirective],
  template: `
    <kvx-list
      phone='"maker open" "status open"'
      [columns]="columns"
      [pages]="pages"
      [rows]="pages.rows()"
      [(filter)]="filter"
      [(hideFilters)]="hideFilters"
      [address]="address()"
      (search)="pages.search(filter())"
      (open)="opened = $event"
    >
      <ng-template kvxSlot="status" [of]="pages.rows()" let-order>
        <b>{{ order.status }}</b>
      </ng-template>
      <i listEmpty>Order something</i>
    </kvx-list>
  `,
})
class OrdersComponent {
  readonly columns: Column<Order, Filter>[] = [
    { name: 'maker', label: 'Maker', opens: true, cell: ({ maker }) => maker, filter: { name: 'maker' } },
    {
      name: 'status',
      label: 'Status',
      filter: {
        name: 'status',
        options: () => [
          { value: 'any', label: 'Any' },
          { value: 'paid', label: 'Paid', group: 'One' },
        ],
      },
    },
    { name: 'open' },
  ];
  readonly filter = signal<Filter>({ maker: '', status: 'any' });
  readonly hideFilters = signal(false);
  readonly pages = injectPages<Filter, Order>({ name: 'orders', load, pageSize: 2, id: ({ id }) => id });
  readonly address = signal<((order: Order) => unknown[]) | undefined>(undefined);
  opened?: Order;

  constructor() {
    void this.pages.open(this.filter());
  }
}

async function openOrders() {
  const fixture = TestBed.createComponent(OrdersComponent);
  await fixture.whenStable();
  const element: HTMLElement = fixture.nativeElement;
  return {
    orders: fixture.componentInstance,
    element,
    rows: () => [...element.querySelectorAll('tbody tr')].map(({ textContent }) => textContent.trim()),
    act: async (work: () => void) => {
      work();
      await fixture.whenStable();
    },
  };
}

const [acme, bosch] = [
  { id: 1, maker: 'Acme', status: 'paid' },
  { id: 2, maker: 'Bosch', status: 'paid' },
];

describe('ListComponent', () => {
  beforeEach(() => void load.mockReset());

  it('shows what its columns say, opens a row, and searches at once by a choice', async () => {
    load.mockResolvedValue([acme, bosch]);
    const { orders, element, rows, act } = await openOrders();
    expect(rows()).toEqual(['Acme paid', 'Bosch paid'].map((text) => expect.stringMatching(text.replace(' ', '\\s*'))));
    await act(() => element.querySelectorAll<HTMLElement>('tbody b')[1].click());
    expect(orders.opened).toEqual(bosch);

    const select = element.querySelector('select')!;
    await act(() => {
      select.value = 'paid';
      select.dispatchEvent(new Event('change'));
    });
    expect(load).toHaveBeenLastCalledWith({ maker: '', status: 'paid' }, { page: 0, pageSize: 2 });
    await act(() => element.querySelector<HTMLElement>('.funnel')!.click());
    expect(orders.hideFilters()).toBe(true);
    expect(element.querySelector('select')).toBeNull();
    await act(() => orders.filter.set({ maker: 'Acme', status: 'any' }));
    expect(element.querySelector('thead')!.textContent).toContain('Acme');
  });

  it('leads to the address of a row as a link does, wherever the row is clicked', async () => {
    load.mockResolvedValue([acme, bosch]);
    TestBed.configureTestingModule({ providers: [provideRouter([])] });
    const { orders, element, act } = await openOrders();
    await act(() => orders.address.set(({ id }) => ['/order', id]));
    const beside = vi.spyOn(window, 'open').mockReturnValue(null);
    const go = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
    const status = element.querySelectorAll('tbody b')[1];
    for (const [type, how] of [
      ['click', { ctrlKey: true }],
      ['auxclick', { button: 1 }],
      ['auxclick', { button: 2 }],
    ] as const) {
      status.dispatchEvent(new MouseEvent(type, { bubbles: true, ...how }));
    }
    expect(beside.mock.calls).toEqual(Array(2).fill([expect.stringMatching(/\/order\/2$/), '_blank', 'noopener']));
    expect(go).not.toHaveBeenCalled();
    status.dispatchEvent(new MouseEvent('click', { bubbles: true }));
    expect(String(go.mock.lastCall![0])).toBe('/order/2');
  });

  it('goes on after the last row, and shows what has moved meanwhile once, as it is now', async () => {
    load.mockResolvedValueOnce([acme, { ...bosch, place: 'after Bosch' } as Order]);
    const { orders, rows, act } = await openOrders();
    load.mockResolvedValueOnce([
      { ...acme, status: 'late' },
      { id: 3, maker: 'Cibie', status: 'paid' },
    ]);
    await act(() => void orders.pages.more());
    expect(load).toHaveBeenLastCalledWith(orders.filter(), { page: 1, pageSize: 2, after: 'after Bosch' });
    expect(rows().map((text) => text.replace(/\s+/g, ''))).toEqual(['Acmelate', 'Boschpaid', 'Cibiepaid']);
  });

  it('tells a list that could not be loaded from an empty one, and tries again', async () => {
    load.mockRejectedValueOnce({ status: 'ERROR', type: 'X', code: 'X', message: 'No' });
    const { element, rows, act } = await openOrders();
    expect(element.textContent).not.toContain('Order something');
    load.mockResolvedValueOnce([]);
    await act(() => element.querySelector<HTMLElement>('.empty button')!.click());
    expect(element.textContent).toContain('Order something');
    expect(rows()).toEqual([]);
  });

  it('says that the list is the former one while a search has no answer, and asks again once the server answers', async () => {
    load.mockResolvedValueOnce([acme]);
    const { orders, element, rows, act } = await openOrders();
    const { isAway } = TestBed.inject(Reach);
    load.mockRejectedValueOnce({ status: 'ERROR', type: 'SYSTEM.ERROR', code: 'NO_CONNECTION', message: '' });
    await act(() => {
      isAway.set(true);
      orders.filter.set({ maker: 'Bo', status: 'any' });
      void orders.pages.search(orders.filter());
    });
    expect([!!element.querySelector('.former'), rows()]).toEqual([true, [expect.stringContaining('Acme')]]);
    load.mockResolvedValueOnce([bosch]);
    await act(() => isAway.set(false));
    await vi.waitFor(() => expect(rows()).toEqual([expect.stringContaining('Bosch')]));
    expect([load.mock.lastCall![0].maker, element.querySelector('.former')]).toEqual(['Bo', null]);
  });

  it('shows the answer to the latest search, whichever comes last', async () => {
    load.mockResolvedValueOnce([]);
    const { orders, rows, act } = await openOrders();
    let answerFirst!: (rows: Order[]) => void;
    load.mockReturnValueOnce(new Promise((resolve) => (answerFirst = resolve)));
    load.mockResolvedValueOnce([bosch]);
    await act(() => {
      void orders.pages.search({ maker: 'A', status: 'any' });
      void orders.pages.search({ maker: 'B', status: 'any' });
      setTimeout(() => answerFirst([acme]));
    });
    expect(rows()).toEqual([expect.stringContaining('Bosch')]);
  });
});
