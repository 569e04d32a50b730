import { ApplicationRef, computed, inject, type Signal, signal } from '@angular/core';
import { ShopConfigService } from '#core/clients/shop-config.service';
import { PermissionService } from '#core/permission/permission.service';
import { injectRead } from '#core/read';
import { injectTask } from '#core/task';
import { type SettingArea, type SettingName, usualSetting } from '#model/shop-config';
import { AppSection, PermissionAction } from '#model/worker';

type Value = string | number | boolean;
type Defaults = Record<string, Record<string, Value | null>>;

export interface ShopConfigs<D extends Defaults> {
  /** By area and parameter, as text. */
  values: Signal<{ [Area in keyof D]: Record<keyof D[Area], string> }>;
  loading: Signal<boolean>;
  failed: Signal<boolean>;
  reload: () => void;
  /** Stored at once. What fails, or is refused, shows its former value again: what stands there is what counts. */
  changeConfig: <Area extends keyof D & string>(
    area: Area,
    parameter: keyof D[Area] & string,
    value: Value,
  ) => Promise<boolean>;
}

/** The settings of a page, read by one request. `areStored` has the defaults written where the shop has none. */
export function injectShopConfigs<const D extends Defaults>(defaults: D, areStored = false): ShopConfigs<D> {
  const configs = inject(ShopConfigService);
  const permissions = inject(PermissionService);
  const task = injectTask();
  const app = inject(ApplicationRef);
  type Values = ReturnType<ShopConfigs<D>['values']>;
  const values = signal(
    Object.fromEntries(
      Object.entries(defaults).map(([area, parameters]) => [
        area,
        Object.fromEntries(Object.entries(parameters).map(([name, value]) => [name, String(value ?? '')])),
      ]),
    ) as Values,
  );
  /** What the server has, or would take for granted. */
  let stored = values();
  /** Changed here, maybe before the page was read: neither an old answer nor a default may undo it. */
  const changed = new Set<string>();
  const withValue = (all: Values, area: string, parameter: string, value: Value): Values => ({
    ...all,
    [area]: { ...all[area], [parameter]: String(value) },
  });
  const show = (area: string, parameter: string, value: Value) =>
    values.update((all) => withValue(all, area, parameter, value));

  const read = injectRead<boolean, boolean>({
    params: () => true,
    load: async () => {
      const wanted = Object.entries(defaults).map(([area, parameters]) => [area, Object.keys(parameters)]);
      const answer = await configs.getConfigsByAppsAreaAndParams(
        Object.fromEntries(wanted) as Record<string, string[]>,
      );
      const missing: [area: string, parameter: string, standard: Value][] = [];
      for (const [area, parameters] of Object.entries(defaults)) {
        for (const { id, paramName, paramValue } of answer[area] ?? []) {
          // A change needs it, and there may be no line by then.
          configs.storeId(area, paramName, id);
          const standard = parameters[paramName];
          if (changed.has(`${area}.${paramName}`)) continue;
          if (id !== null && paramValue !== null) {
            stored = withValue(stored, area, paramName, paramValue);
            show(area, paramName, paramValue);
          } else if (standard !== null) missing.push([area, paramName, standard]);
        }
      }
      if (!areStored || !permissions.has(AppSection.CONFIGURATIONS, PermissionAction.UPDATE)) return true;
      for (const [area, parameter, standard] of missing) {
        if (!changed.has(`${area}.${parameter}`)) await task.run(() => configs.save(area, parameter, standard));
      }
      return true;
    },
    initial: false,
  });

  return {
    values: values.asReadonly(),
    loading: read.loading,
    failed: read.failed,
    reload: read.reload,
    changeConfig: async (area, parameter, value) => {
      changed.add(`${area}.${parameter}`);
      show(area, parameter, value);
      const isSaved = !!(await task.run(() => configs.save(area, parameter, value)));
      if (isSaved) stored = withValue(stored, area, parameter, value);
      else if (values()[area][parameter] === String(value)) {
        // A list or a switch keeps what was chosen unless the page has drawn it before it is taken back.
        app.tick();
        show(area, parameter, stored[area][parameter]);
      }
      return isSaved;
    },
  };
}

/** A single one. */
export function injectShopConfig<Area extends SettingArea>(area: Area, parameter: SettingName<Area>) {
  const standard = usualSetting(area, parameter);
  const { values, loading, changeConfig } = injectShopConfigs<Defaults>({ [area]: { [parameter]: standard } });
  return {
    value: computed(() => values()[area][parameter]),
    loading,
    set: (value: string) => changeConfig(area, parameter, value),
  };
}
