/** What a navigation brings along that only notes in the address what was chosen on a screen: the screen stays. */
export const SAME_SCREEN = 'same screen';
