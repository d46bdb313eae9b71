// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Terrain } from '../../rules/battlefield/terrainModule';
import type { ThemeProp } from '../../rules/battlefield/themeProps';

export function surfaceMarkup(terrain: Terrain, id: string, objects: readonly ThemeProp[]): string {
  return '';
}
