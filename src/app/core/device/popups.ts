/** Asked within a click or the press of a key: browsers that let those open a window may block all others. */
export function mayOpenWindow(): boolean {
  // A phone or tablet would show the window in the page's place.
  if (matchMedia('(pointer: coarse)').matches) return true;
  const popup = window.open('', '', `width=1,height=1,top=-100,left=${2 * screen.width}`);
  popup?.close();
  return !!popup;
}
