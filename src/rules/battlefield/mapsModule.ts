import type { Point } from '../../records/battleTypes';
import { definitions, get } from './mapThemes';
import type { Terrain } from './terrainModule';
import { props, type ThemeProp } from './themeProps';

/** The themes without their art and props, which a page joins to this table. */
export const OrvaneRiVoMaps = {
  definitions,
  get,
  /** Callers name the terrain first; there is only the one. */
  props: (_terrain: Terrain, id: string, reserved?: readonly Point[]): ThemeProp[] => props(id, reserved),
};
