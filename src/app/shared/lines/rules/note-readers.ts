import type { LineForm } from './line-form';

/** Who reads a note: what is printed stands on the customer's page, too. */
export const readersOf = ({ isNotePrinted }: Pick<LineForm, 'isNotePrinted'>) =>
  `LBL.COMMC_COMP.${isNotePrinted ? 'CUSTOMER' : 'SHOP'}_SEES`;
