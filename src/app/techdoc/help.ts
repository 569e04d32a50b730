/*
 * Gives the hub and the fluids screen the same help video entry.
 */
import type { HelpItem } from '#shared/screen/help-item';

export const techDocHelp: HelpItem[] = [
  { label: 'LBL.VIDEO.HELP.TECH_DOC', icon: 'glyphicon glyphicon-film', href: 'URL.VIDEO.HELP.TECH_DOC' },
];
