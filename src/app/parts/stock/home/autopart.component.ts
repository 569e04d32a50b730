import { Component, inject, signal } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { PartsService } from '#core/clients/parts.service';
import { PermissionService } from '#core/permission/permission.service';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { AppSection, PermissionAction } from '#model/worker';
import { DayPipe } from '#shared/controls/day.pipe';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { OpeningRowDirective } from '#shared/list/opening-row.directive';
import { InfoButtonComponent } from '#shared/screen/info-button.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { known } from '../../pages/part-address';
import { categoryIn } from '../lists/categories';
import { injectShopName } from '../shop-name';
import { StockFigureComponent } from '../stock-figure.component';
import { homeHelp } from '../stock-help';
import { PartScanService } from './part-scan.service';

const FIRST_ROWS = { page: 0, pageSize: 3 };

/** Begins all work with parts: what runs short, what should be ordered, and the ways to the lists. */
@Component({
  selector: 'kvx-autopart',
  imports: [
    DayPipe,
    EmptyComponent,
    IconButtonComponent,
    IconComponent,
    InfoButtonComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    MoneyDisplayPipe,
    OpeningRowDirective,
    RouterLink,
    ScreenComponent,
    StockFigureComponent,
    TranslatePipe,
  ],
  templateUrl: './autopart.component.html',
  styleUrl: './autopart.component.scss',
})
export class AutopartComponent {
  private readonly parts = inject(PartsService);
  private readonly storage = inject(LocalStorageService);
  private readonly scanner = inject(PartScanService);
  private readonly router = inject(Router);
  private readonly task = injectTask();

  protected readonly videoHelpButtons = homeHelp;
  protected readonly shopName = injectShopName();
  protected readonly known = known;
  protected readonly categoryIn = categoryIn;
  protected readonly isScanning = this.task.loading;
  protected readonly isCollapsed = signal(this.storage.get('autoPartsMenuCollapsed') === 'true');
  protected readonly menu = [
    { path: '/main/inventoryHistory', icon: 'inventory_2', label: 'LBL.AUTOPART.INVENTORY', tour: true },
    { path: '/main/orderHistory', icon: 'shopping_cart', label: 'LBL.AUTOPART.ORDER_HIST' },
    { path: '/main/repairHistory', icon: 'build', label: 'LBL.AUTOPART.IN_REPAIRS' },
    { path: '/main/partSpecHistory', icon: 'menu_book', label: 'LBL.AUTOPART.SPEC' },
  ];

  /** Everybody finds the catalog and the parts of the repairs here. */
  protected readonly hasStock = inject(PermissionService).has(AppSection.ORDER_AND_INVENTORY, PermissionAction.READ);

  protected readonly inventoryHistory = injectRead({
    params: () => this.hasStock || undefined,
    load: async () => {
      const filter = { partNumber: null, manufacturer: null, description: null, category: 0, qtyStatus: 'deficit' };
      return (await this.parts.getClearInventories(filter, FIRST_ROWS)) ?? [];
    },
    initial: [],
  });
  protected readonly orderHistory = injectRead({
    params: () => this.hasStock || undefined,
    load: async () => {
      const filter = { partNumber: null, manufacturer: null, supplier: null, status: 'suggested' } as const;
      const found = await this.parts.callOrderList(filter, FIRST_ROWS);
      if (found && 'error' in found) throw found.error;
      return found?.slice(0, FIRST_ROWS.pageSize) ?? [];
    },
    initial: [],
  });

  constructor() {
    this.storage.removePartParams();
  }

  protected showAllShort(): void {
    const data = { partNumber: '', manufacturer: '', description: '', category: 0 };
    this.storage.setInventorySearchData({ data, extra: { qtyStatus: 'deficit' } });
    void this.router.navigate(['/main/inventoryHistory']);
  }

  protected showAllSuggested(): void {
    const data = { partNumber: '', manufacturer: '', supplier: '', status: 'suggested' };
    this.storage.setOrderSearchData({ data });
    void this.router.navigate(['/main/orderHistory']);
  }

  protected scanPart(): void {
    void this.task.run(() => this.scanner.scan());
  }
}
