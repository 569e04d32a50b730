import type { HelpItem } from '#shared/screen/help-item';

export const partsVideo: HelpItem[] = [
  { label: 'LBL.VIDEO.HELP.AUTO_PARTS', icon: 'glyphicon glyphicon-film', href: 'URL.VIDEO.HELP.AUTO_PARTS' },
];

export const homeHelp: HelpItem[] = [
  ...partsVideo,
  { label: 'How can I link my part supplier account?', icon: 'faq-help', href: 'faq.html#heading25' },
  { label: 'How do I add suggested repairs and parts to a RO?', icon: 'faq-help', href: 'faq.html#heading17' },
];
