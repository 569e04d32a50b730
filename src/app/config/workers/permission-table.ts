import { AppSection, PermissionAction, type PermissionFlag, type WorkerPermission } from '#model/worker';

export type Flags = Record<PermissionAction, PermissionFlag>;
/** A section stands here once its flags are loaded. */
export type PermissionsTable = Partial<Record<AppSection, Flags>>;
export type PermissionChanges = Partial<Record<AppSection, Partial<Flags>>>;

export const sections: readonly { section: AppSection; title: string }[] = [
  { section: AppSection.CONFIGURATIONS, title: 'LBL.MAIN.CONFIG' },
  { section: AppSection.APPOINTMENTS, title: 'LBL.MAIN.APPOINTMENTS' },
  { section: AppSection.QUOTAS_AND_REPAIRS, title: 'LBL.REPAIR.QUOTAS_AND_REPAIRS' },
  { section: AppSection.CUSTOMERS_AND_VEHICLES, title: 'LBL.MAIN.CUSTOMERS' },
  { section: AppSection.ORDER_AND_INVENTORY, title: 'PERMISSION.LBL.ORDER_AND_INVENTORY' },
  { section: AppSection.AUTO_PARTS_IN_REPAIR, title: 'PERMISSION.LBL.AP_IN_REPAIR' },
  { section: AppSection.AUTO_PARTS_SPECIFICATION, title: 'PERMISSION.LBL.AP_SPECIFICATION' },
  { section: AppSection.REPORTS, title: 'LBL.MAIN.REPORTS' },
  { section: AppSection.EXPORT_AND_IMPORT, title: 'PERMISSION.LBL.EXPORT_AND_IMPORT' },
];

interface Column {
  action: PermissionAction;
  group: string;
  /** Whose records it is about. */
  owner: 'PERMISSION.LBL.SELF' | 'PERMISSION.LBL.OTHER';
}

const pair = (group: string, my: PermissionAction, notmy: PermissionAction): Column[] => [
  { action: my, group, owner: 'PERMISSION.LBL.SELF' },
  { action: notmy, group, owner: 'PERMISSION.LBL.OTHER' },
];

export const columns: readonly Column[] = [
  ...pair('PERMISSION.LBL.ACCESS', 'myGet', 'notmyGet'),
  ...pair('LBL.OWNER_VEHICLE.CREATE', 'myCreate', 'notmyCreate'),
  ...pair('LBL.OWNER_VEHICLE.UPDATE', 'myUpdate', 'notmyUpdate'),
  ...pair('LBL.MAIN.DEL_BTN', 'myDelete', 'notmyDelete'),
];
export const groups: readonly string[] = [...new Set(columns.map(({ group }) => group))];

const actions = Object.values(PermissionAction);

export function tableOf(entries: readonly WorkerPermission[]): PermissionsTable {
  return Object.fromEntries(entries.map((entry) => [entry.appSection, flagsOf((action) => entry[action])]));
}

export function toggleItem(table: PermissionsTable, section: AppSection, action: PermissionAction): PermissionsTable {
  const flags = table[section];
  if (!flags) return table;
  return { ...table, [section]: set(flags, [action], opposite(flags[action])) };
}

/** All sections follow the first one. */
export function toggleColumn(table: PermissionsTable, action: PermissionAction): PermissionsTable {
  const flag = opposite(table.CONFIGURATIONS?.[action]);
  const changed = Object.entries(table).map(([section, flags]) => [section, set(flags, [action], flag)]);
  return Object.fromEntries(changed) as PermissionsTable;
}

/** All rights of a section follow the first one that can be given. */
export function toggleLine(table: PermissionsTable, section: AppSection): PermissionsTable {
  const flags = table[section];
  if (!flags) return table;
  const leading = actions.find((action) => flags[action] !== '-');
  return { ...table, [section]: set(flags, actions, opposite(leading && flags[leading])) };
}

/** What was changed on the screen. All else may have been changed by others since. */
export function changesOf(loaded: PermissionsTable, shown: PermissionsTable): PermissionChanges {
  const changed = Object.entries(shown).map(([section, flags]) => {
    const former = loaded[section as AppSection];
    return [
      section,
      Object.fromEntries(
        Object.entries(flags).filter(([action, flag]) => flag !== former?.[action as PermissionAction]),
      ),
    ];
  });
  return Object.fromEntries(changed) as PermissionChanges;
}

export function withChanges(loaded: PermissionsTable, changes: PermissionChanges): PermissionsTable {
  const changed = Object.entries(loaded).map(([section, flags]) => [
    section,
    { ...flags, ...changes[section as AppSection] },
  ]);
  return Object.fromEntries(changed) as PermissionsTable;
}

function flagsOf(flag: (action: PermissionAction) => PermissionFlag): Flags {
  return Object.fromEntries(actions.map((action) => [action, flag(action)])) as Flags;
}

function opposite(flag: PermissionFlag | undefined): PermissionFlag {
  return flag === 'y' ? 'n' : 'y';
}

/** What doesn't apply to a section never will. */
function set(flags: Flags, changed: readonly PermissionAction[], flag: PermissionFlag): Flags {
  return flagsOf((action) => (changed.includes(action) && flags[action] !== '-' ? flag : flags[action]));
}
