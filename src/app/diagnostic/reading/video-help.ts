import type { HelpItem } from '#shared/screen/help-item';

export const videoHelpButtons: HelpItem[] = [
  {
    label: 'LBL.VIDEO.HELP.OBDII_FEATURES',
    icon: 'glyphicon glyphicon-film',
    href: 'URL.VIDEO.HELP.OBDII_FEATURES',
  },
];
