import type { HelpItem } from './help-item';

/** Help that fits before any work has begun. */
export const generalHelp: HelpItem[] = [
  { label: 'LBL.VIDEO.HELP.SIGN_UP', icon: 'glyphicon glyphicon-film', href: 'URL.VIDEO.HELP.SIGN_UP' },
  {
    label: 'LBL.VIDEO.HELP.GENERAL_INFORMATION',
    icon: 'glyphicon glyphicon-film',
    href: 'URL.VIDEO.HELP.GENERAL_INFORMATION',
  },
  { label: 'How do I bulk upload my customer data?', icon: 'faq-help', href: 'faq.html#heading27' },
  { label: 'We got 4 applications for your convenience', icon: 'faq-help', href: 'faq.html#heading19' },
  {
    label: 'We got same set of apps for your clients (vehicle owners)',
    icon: 'faq-help',
    href: 'faq.html#heading20',
  },
  { label: 'My country is not listed, how do I register?', icon: 'faq-help', href: 'faq.html#heading22' },
];
