type Values = Record<string, unknown>;

/** The designer's values by group: what `OrvaneRiVoDefaults` held when the game was loaded. */
export const overrides: Values = designerDefaults();

/** Every group as it was first declared, before the designer's values went in. */
export const registry = new Map<string, unknown>();

/**
 * Declares a group of tunable values and puts the designer's values into it. The answer is the record that
 * was handed in: its owner goes on reading that very record, so a copy would lose the designer's values.
 */
export function register<T extends object>(key: string, defaults: T): T {
  if (!registry.has(key)) registry.set(key, JSON.parse(JSON.stringify(defaults)));
  return Object.hasOwn(overrides, key) ? merge(defaults, overrides[key]) : defaults;
}

/** Takes over what has a place in `target` and the type of the value there; all else is ignored. */
export function merge<T extends object>(target: T, patch: unknown): T {
  if (!isRecordOrList(patch)) return target;
  const values = target as Values;
  for (const key of Object.keys(values)) {
    if (!Object.hasOwn(patch, key)) continue;
    const value = values[key];
    if (isRecordOrList(value)) merge(value, patch[key]);
    else if (fits(patch[key], value)) values[key] = patch[key];
  }
  return target;
}

function fits(override: unknown, value: unknown): boolean {
  return typeof override === typeof value && (typeof override !== 'number' || Number.isFinite(override));
}

function isRecordOrList(value: unknown): value is Values {
  return typeof value === 'object' && value !== null;
}

function designerDefaults(): Values {
  const { OrvaneRiVoDefaults } = globalThis as { OrvaneRiVoDefaults?: unknown };
  return isRecordOrList(OrvaneRiVoDefaults) ? OrvaneRiVoDefaults : {};
}
