import type { HelpItem } from '#shared/screen/help-item';

export const partHelp: HelpItem[] = [
  { label: 'LBL.VIDEO.HELP.AUTO_PARTS', icon: 'glyphicon glyphicon-film', href: 'URL.VIDEO.HELP.AUTO_PARTS' },
  { label: 'How do I add parts and labors to my RO?', icon: 'faq-help', href: 'faq.html#heading14' },
  { label: 'How can I link my part supplier account?', icon: 'faq-help', href: 'faq.html#heading25' },
];
