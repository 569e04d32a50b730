import type { PartSupplier, ShopSupplier } from '#model/supplier';

/** How a supplier is searched. */
interface Road {
  /** What its results are opened with; "WHI" opens the supplier's own catalog. */
  source: string;
  /** Milliseconds to each percent of its bar. */
  timeout: number;
  /** A label key. */
  viaService: string;
}

/** A supplier's row in the search. All accounts with NAPA share one. */
export interface Channel extends Road {
  extra: { id: number | 'NAPA' | null; shopSupplier: ShopSupplier | ShopSupplier[]; partSupplier: PartSupplier };
}

const partsTech: Road = { source: 'PARTSTECH', timeout: 310, viaService: 'LBL.AUTOPART.VIA_PARTSTECH' };
const direct = { viaService: 'LBL.AUTOPART.VIA_DIRECT' };

const topRoads: Record<string, Road> = {
  NAPA: { ...direct, source: 'NAPA', timeout: 310 },
  ADVN_DIR: { ...direct, source: 'AAP', timeout: 210 },
  AZON_PRTC: partsTech,
  NAPA_PRTC: partsTech,
};

function roadTo({ id, parentId }: PartSupplier): Road | undefined {
  switch (parentId) {
    case 'NEXPART':
      return { source: 'WHI', timeout: 210, viaService: 'LBL.AUTOPART.VIA_NEXPART' };
    case 'PARTSTECH':
      return partsTech;
    case 'ONLINE':
      return { source: `ONLINE|${id}`, timeout: 210, viaService: 'LBL.CONF_SUPPLIERS.ONLINE_STORES' };
    case 'TOP':
      return topRoads[id];
  }
  return undefined;
}

/** Accounts that are switched on, with suppliers that are offered and that can be searched; NAPA last. */
export function channelsOf(accounts: ShopSupplier[], suppliers: PartSupplier[]): Channel[] {
  const channels = accounts.flatMap((shopSupplier): Channel[] => {
    const partSupplier = suppliers.find(({ id, status }) => id === shopSupplier.supplierId && status === 'ON');
    const road = shopSupplier.status === 'on' && partSupplier && roadTo(partSupplier);
    return road ? [{ ...road, extra: { id: shopSupplier.id, shopSupplier, partSupplier } }] : [];
  });
  const isNapa = ({ source }: Channel) => source === 'NAPA';
  const [napa] = channels.filter(isNapa);
  const shopSupplier = channels.filter(isNapa).flatMap(({ extra }) => extra.shopSupplier);
  return [
    ...channels.filter((channel) => !isNapa(channel)),
    ...(napa ? [{ ...napa, extra: { ...napa.extra, id: 'NAPA' as const, shopSupplier } }] : []),
  ];
}
