import { AppSection } from '#model/worker';

export interface AssistanceEntry {
  /** The guided tour that it starts. */
  name: string;
  title: string;
  /** The label key of a tutorial video's address. */
  video?: string;
  /** Begins with a repair that is there already. */
  shouldHide?: boolean;
  /** Where it leads: nobody is sent to a closed door. */
  into?: readonly AppSection[];
}

export interface AssistanceGroup {
  title: string;
  paths: readonly AssistanceEntry[];
}

const newRepair = {
  title: 'LBL.TOUR.TO_NEW_REPAIR',
  into: [AppSection.CUSTOMERS_AND_VEHICLES, AppSection.QUOTAS_AND_REPAIRS],
};
const existing = { title: 'LBL.TOUR.TO_EXISTING_REPAIR', shouldHide: true };
const labor = { video: 'URL.VIDEO.HELP.LABOR_ESTIMATES' };
const parts = { video: 'URL.VIDEO.HELP.AUTO_PARTS' };

export const ASSISTANCE_GROUPS: readonly AssistanceGroup[] = [
  {
    title: '',
    paths: [
      {
        ...newRepair,
        name: 'tourCreatingCustomerAndVehicleAndRepair',
        title: 'LBL.TOUR.NEW_REPAIR',
        video: 'URL.VIDEO.HELP.ADD_SEARCH_OWNER',
      },
    ],
  },
  {
    title: 'LBL.TOUR.LABOR',
    paths: [
      { name: 'tourAddingLaborToNewRepair', ...newRepair, ...labor },
      { name: 'tourAddingLaborToExistRepair', ...existing, ...labor },
    ],
  },
  {
    title: 'LBL.TOUR.INSPECTION',
    paths: [
      { name: 'tourAddingInspectionToNewRepair', ...newRepair },
      { name: 'tourAddingInspectionToExistRepair', ...existing },
    ],
  },
  {
    title: 'LBL.TOUR.PARTS',
    paths: [
      {
        name: 'tourImportInventory',
        title: 'LBL.TOUR.IMPORT_PARTS',
        into: [AppSection.REPORTS, AppSection.EXPORT_AND_IMPORT],
        ...parts,
      },
      {
        name: 'tourAddPartInventory',
        title: 'LBL.TOUR.PART_TO_STOCK',
        into: [AppSection.ORDER_AND_INVENTORY],
        ...parts,
      },
      { name: 'tourAddPartToNewRepair', ...newRepair, title: 'LBL.TOUR.PART_TO_NEW_REPAIR', ...parts },
      { name: 'tourAddPartToExistRepair', ...existing, title: 'LBL.TOUR.PART_TO_EXISTING_REPAIR', ...parts },
    ],
  },
  {
    title: 'LBL.TOUR.DOCUMENTS',
    paths: [{ name: 'tourShowTechdoc', title: 'LBL.TOUR.OPEN_DOCUMENTS', video: 'URL.VIDEO.HELP.TECH_DOC' }],
  },
];
