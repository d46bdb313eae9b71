import { Scene } from 'three';
import { vi } from 'vitest';
import type { FormationFlash } from '../../page/presentation/viewerTeams';
import { createRenderOptions, type RenderOptions } from '../../page/renderOptions';
import { OrvaneRiVoTerrain } from '../../rules/battlefield/terrainModule';
import { Units } from '../units/units';

/** Takes every call of a drawing and shows nothing. */
const surface: object = new Proxy({}, { get: () => () => surface });

/** Units that no renderer draws. `chosen`: what the player wants to see, besides what a desktop shows. */
export function unseenUnits(chosen: Partial<RenderOptions> = {}, flash?: () => FormationFlash | null): Units {
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => surface }) });
  choose(chosen);
  return new Units(new Scene(), OrvaneRiVoTerrain, flash);
}

export function choose(chosen: Partial<RenderOptions>): void {
  const storage = { getItem: () => null, setItem() {} };
  const options = createRenderOptions({}, { detail: 'low', material: 'efficient' }, storage);
  vi.stubGlobal('OrvaneRiVoRenderOptions', { ...options, ...chosen });
}

/** How many instances each batch holds; empty ones are left out. */
export function written({ batches }: Units): Record<string, number> {
  const full = [...batches].filter(([, { count }]) => count > 0);
  return Object.fromEntries(full.map(([key, { count }]) => [key, count]));
}
