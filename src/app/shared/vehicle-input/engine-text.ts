import type { EngineInput } from '#model/vehicle';

/** Such as 'V6 3.5L'. */
export function engineText({ configuration, cylinders, size }: EngineInput): string {
  return `${configuration ?? ''}`.toUpperCase() + (cylinders ?? '') + (size ? ` ${size}L` : '');
}
