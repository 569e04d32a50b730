/** Where most go from the menu, and the live channel of those screens. */
const next = [
  () => import('../../customers/list/owner-vehicles.component'),
  () => import('../../repair/repair.component'),
  () => import('mqtt'),
];

/** A slow device has them ready before they are asked for; between them it is free for a click. */
export async function fetchAhead(): Promise<void> {
  for (const load of next) {
    try {
      await load();
    } catch {
      // It comes with a new page when it is opened.
      return;
    }
  }
}
