import type { EngineInput } from '#model/vehicle';

/** Such as '3.5 V6'; nothing for half an engine. */
export function getEngineString({ size, configuration, cylinders }: EngineInput = {}): string {
  return size && configuration && cylinders ? `${size} ${configuration.toUpperCase()}${cylinders}` : '';
}
