/** Before a tour may begin: a page never gets a file that it missed once. */
export const tourFiles = () =>
  Promise.all([
    import('#core/tour/tours'),
    import('#shared/screen/tour-menu.component'),
    import('./steps-container.component'),
  ]);
