/** One entry of a screen's help menu: a tutorial video, a question of the web site's FAQ, or an action. */
export interface HelpItem {
  /** A label key or a plain text. */
  label: string;
  /** Icon style classes. */
  icon: string;
  /** A label key whose text is an address, or a page of the product web site. */
  href?: string;
  /** Run in place of opening a page. */
  handler?: () => void;
}
