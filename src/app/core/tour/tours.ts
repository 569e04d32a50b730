export type TourPlacement = 'top' | 'top-left' | 'top-right' | 'right' | 'left' | 'bottom';

/** What a new worker does next, told beside the element in question. */
export interface TourStep {
  /** Its number in the tour. */
  step: number;
  /** The element that the bubble stands beside. Ends in ":first" or ":last" where only one of many counts. */
  selectorOfEl: string;
  placement: TourPlacement;
  /** Where the user has done it, and how; "focus" is over when the field is left. */
  selectorForTriggerAction: string;
  typeActionForTriggerAction: 'click' | 'input' | 'focus';
  /** A label key. */
  content: string;
  /** The label of the button that the content names. */
  names?: string;
  /** In milliseconds: the screen may still be on its way. */
  delayTime: number;
  /** So many steps before it the task is taken up again. */
  revertStep?: number;
  /** It ends by this button alone. */
  button?: { text: string; action: 'next' | 'finish' };
  /** Not every page has its element; without it the tour ends. */
  isOnlyIfThere?: true;
}

export interface Tour {
  id: string;
  steps: readonly TourStep[];
}

type Segment = readonly Omit<TourStep, 'step'>[];

type Where = [selector: string, placement: TourPlacement, trigger?: string];
type When = [delayTime: number, revertStep?: number];

const step = (
  typeActionForTriggerAction: TourStep['typeActionForTriggerAction'],
  [selectorOfEl, placement, selectorForTriggerAction = selectorOfEl]: Where,
  [delayTime, revertStep]: When,
  content: string,
  more: Partial<TourStep> = {},
) => ({
  ...{ selectorOfEl, placement, selectorForTriggerAction, typeActionForTriggerAction },
  ...{ delayTime, revertStep, content, ...more },
});
const input = (where: Where, when: When, content: string) => step('input', where, when, content);
const focus = (where: Where, when: When, content: string) => step('focus', where, when, content);
const click = (where: Where, when: When, content: string) => step('click', where, when, content);
/** The content is what stands on the button. */
const press = (where: Where, when: When, names: string) => step('click', where, when, 'LBL.TOUR.CLICK', { names });

/** Other screens have the same fields, where the tour wouldn't go on. */
const vehicleSteps = (screen: string): Segment => [
  input([`${screen} #vehicleYear`, 'bottom'], [1500, 0], 'LBL.TOUR.VEHICLE_YEAR'),
  input([`${screen} #vehicleMake`, 'bottom'], [500, 1], 'LBL.TOUR.VEHICLE_MAKE'),
  focus([`${screen} #vehicleModel`, 'bottom'], [500, 2], 'LBL.TOUR.VEHICLE_MODEL'),
  focus([`${screen} #vehicleTrim`, 'bottom'], [500, 3], 'LBL.TOUR.VEHICLE_TRIM'),
];

const NEW_CUSTOMER_STEPS: Segment = [
  press(['#main-menu-tour-customers', 'right'], [500], 'LBL.MAIN.CUSTOMERS'),
  press(['#owners-tour-create-customer-and-vehicle', 'top'], [500, 0], 'LBL.SEARCH_CUSTOMER.FIND_ADD_CUSTOMER'),
  input(['#firstName', 'bottom', '.owners-tour-input-first-name'], [500, 0], 'LBL.TOUR.FIRST_NAME'),
  input(['#lastName', 'bottom', '.owners-tour-input-last-name'], [500, 1], 'LBL.TOUR.LAST_NAME'),
  click(['#owners-tour-create-customer', 'top', '.owners-tour-create-customer'], [500, 2], 'LBL.TOUR.CREATE_CUSTOMER'),
  ...vehicleSteps('kvx-vehicle-form'),
  click(['#owners-tour-create-repair', 'top', '.owners-tour-create-repair'], [1500], 'LBL.TOUR.CREATE_REPAIR'),
];

const EXISTING_REPAIR_STEPS: Segment = [
  press(['#main-menu-tour-labor', 'right'], [500], 'LBL.MAIN.QUOTES_AND_REPAIRS'),
  click(
    ['.vehicleShopTable tbody tr:nth-child(1)', 'bottom', '.vehicleShopTable tbody tr'],
    [100],
    'LBL.TOUR.OPEN_REPAIR',
  ),
];

// Bubbles stand beside the first of many; where any will do, any is taken.
const anyGroup = '[class*=laborEstimateId]';

const LABOR_STEPS: Segment = [
  input(['#owners-tour-repair-input-text', 'bottom'], [2500, 0], 'LBL.TOUR.DESCRIPTION'),
  press(['#labor-tour-repair-estimate', 'bottom'], [800, 1], 'LBL.LINES.ESTIMATE'),
  click(['#heading0', 'top', `${anyGroup} .heading .name`], [2000], 'LBL.TOUR.EXPAND'),
  click(
    [`${anyGroup} [id^=button-add]:first`, 'bottom', `${anyGroup} [id^=button-add]`],
    [800],
    'LBL.TOUR.ADD_ESTIMATE',
  ),
];

const INSPECTION_STEPS: Segment = [
  click(['#item-component-icon-id', 'bottom'], [2000, 0], 'LBL.TOUR.TYPE_DIAGNOSTIC'),
  click(['.is-new .inspect-tour-select-type button:nth-child(1)', 'right'], [500, 1], 'LBL.TOUR.SELECT_DIAGNOSTIC'),
  press(['#labor-tour-repair-estimate', 'bottom'], [500, 2], 'LBL.LINES.SELECT'),
  click(['#select-inspection-0', 'top', '[id^=select-inspection-]'], [800, 3], 'LBL.TOUR.SELECT_INSPECTION'),
  click(
    ['.item-list-component-item .item-component-cell-edit-description-button:last', 'left'],
    [3000],
    'LBL.TOUR.INSPECT',
  ),
  click(['#inspect-tour-click-repair-item-popup', 'left'], [1000, 5], 'LBL.TOUR.OPEN_INSPECTION'),
  click(['#vehicle_right', 'bottom', '.vehicle-image'], [1000, 0], 'LBL.TOUR.ADD_MARKER'),
  click(['.inspect-tour-save-marker', 'bottom'], [500, 1], 'LBL.TOUR.SAVE_MARKER'),
  click(['.inspection-line .checkbox-success:first', 'bottom', '.inspection-line button'], [800, 2], 'LBL.TOUR.CHECK'),
  click(['.inspection-tour-save-and-return', 'bottom'], [500, 3], 'LBL.TOUR.SAVE_INSPECTION'),
];

const enabled = (name: string) => `.tour-part-selection-${name}:not([disabled])`;

const PART_STEPS: Segment = [
  input(['#owners-tour-repair-input-text', 'bottom'], [2500, 0], 'LBL.TOUR.PART'),
  click(['#item-component-icon-id', 'bottom'], [800, 1], 'LBL.TOUR.TYPE_PART'),
  click(['.is-new .inspect-tour-select-type button:nth-child(4)', 'right'], [800, 2], 'LBL.TOUR.SELECT_PARTS'),
  press(['#labor-tour-repair-estimate', 'bottom'], [800, 0], 'LBL.LINES.SEARCH'),
  click([`${enabled('select-part')}:first`, 'right', enabled('select-part')], [3000, 0], 'LBL.TOUR.SELECT_SUPPLIER'),
  click([`${enabled('select-item')}:first`, 'right', enabled('select-item')], [3500, 0], 'LBL.TOUR.SELECT_PART'),
  click(['#tour-part-selection-save-order', 'top'], [5000, 0], 'LBL.TOUR.SAVE_ORDER'),
];

const TECHDOC_STEPS: Segment = [
  press(['#main-menu-tour-techdoc', 'right'], [500], 'LBL.MAIN.TECHNICAL_INFORMATION'),
  ...vehicleSteps('kvx-tech-doc'),
  press(['#tour-techdoc-open-repair-doc', 'bottom'], [500, 4], 'LBL.DOCS.REPAIR_MANUALS'),
  input(['#tour-techdoc-input-repair-doc', 'bottom'], [1000], 'LBL.TOUR.KEYWORD'),
  press(['#tour-techdoc-input-repair-search', 'bottom'], [500, 1], 'LBL.ESTIMATE.SEARCH'),
];

const IMPORT_STEPS: Segment = [
  press(['#main-menu-tour-data-analytic', 'right'], [500], 'LBL.MAIN.REPORTS'),
  press(['#tour-report-data-analytics-report-import', 'right'], [500], 'LBL.REPORT.IMPORT'),
  click(['#tour-report-data-analytics-download-inventory-example', 'top'], [1000], 'LBL.TOUR.DOWNLOAD_EXAMPLE'),
  click(['#tour-report-data-analytics-import-inventory', 'bottom'], [500], 'LBL.TOUR.IMPORT_FILE'),
];

const ADD_PART_STEPS: Segment = [
  press(['#main-menu-tour-auto-parts', 'right'], [500], 'LBL.MAIN.PARTS_AND_INVENTORY'),
  press(['#tour-auto-parts-inventory', 'right', '.tour-auto-parts-inventory'], [1000], 'LBL.AUTOPART.INVENTORY'),
  press(['#add-new-inventory', 'top'], [1000], 'LBL.AUTOPART.NEW_INVENTORY'),
  input(['kvx-item-part #partNumber', 'bottom'], [1500], 'LBL.TOUR.PART_NUMBER'),
  press(
    ['#tour-auto-parts-add-new-inventory', 'bottom', '.tour-auto-parts-add-new-inventory'],
    [1000],
    'LBL.AUTOPART.FIND_OR_ADD',
  ),
];

const HELP_FOOTER_STEPS: Segment = [
  step('click', ['#context-footer-help-button', 'top-left'], [1000], 'LBL.TOUR.HELP', {
    button: { text: 'LBL.MAIN.OK', action: 'next' },
  }),
  step('click', ['#context-footer-chat-button', 'top-right'], [500], 'LBL.TOUR.CHAT', {
    button: { text: 'LBL.TOUR.THANKS', action: 'finish' },
    isOnlyIfThere: true,
  }),
];

const tour = (id: string, ...segments: Segment[]): Tour => ({
  id,
  steps: [...segments, HELP_FOOTER_STEPS].flat().map((entry, index) => ({ ...entry, step: index + 1 })),
});

/** The elements that they name stand on the screens under these ids and classes. */
export const TOUR_DEFINITIONS: readonly Tour[] = [
  tour('tourCreatingCustomerAndVehicleAndRepair', NEW_CUSTOMER_STEPS, [
    click(['#item-component-icon-id', 'bottom'], [500], 'LBL.TOUR.TYPE'),
    input(['#owners-tour-repair-input-text', 'bottom'], [500], 'LBL.TOUR.TEXT_OR_BUTTON'),
    click(['#owners-tour-repair-add-repair-item', 'bottom'], [500], 'LBL.TOUR.ADD_ITEM'),
  ]),
  tour('tourAddingLaborToNewRepair', NEW_CUSTOMER_STEPS, LABOR_STEPS),
  tour('tourAddingLaborToExistRepair', EXISTING_REPAIR_STEPS, LABOR_STEPS),
  tour('tourAddingInspectionToNewRepair', NEW_CUSTOMER_STEPS, INSPECTION_STEPS),
  tour('tourAddingInspectionToExistRepair', EXISTING_REPAIR_STEPS, INSPECTION_STEPS),
  tour('tourImportInventory', IMPORT_STEPS),
  tour('tourAddPartInventory', ADD_PART_STEPS),
  tour('tourAddPartToNewRepair', NEW_CUSTOMER_STEPS, PART_STEPS),
  tour('tourAddPartToExistRepair', EXISTING_REPAIR_STEPS, PART_STEPS),
  tour('tourShowTechdoc', TECHDOC_STEPS),
];
