import type { PerTeam, Wreck } from '../../records/battleTypes';
import { plainHash } from '../../rules/battlefield/plainHash';
import { isTankRole } from '../../rules/combat/vehicleRoles';
import { paintBaseBuildings, paintBaseRuins } from './baseBuildingSprites';
import { paintWrecks, VARIANTS, type WreckSpriteKind } from './wreckSprites';

/** What is painted once and for all: the barracks of both teams, and the wrecks, which stay on the map for long. */
export interface MapArt {
  bases: PerTeam<HTMLCanvasElement>;
  ruins: PerTeam<HTMLCanvasElement>;
  wrecks: Readonly<Record<WreckSpriteKind, HTMLCanvasElement[]>>;
}

let art: MapArt | null = null;

export function mapArt(): MapArt {
  art ??= { bases: paintBaseBuildings(), ruins: paintBaseRuins(), wrecks: paintWrecks() };
  return art;
}

/** The same wreck lies the same way on every device and after a reload. */
export function wreckStyle(wreck: Pick<Wreck, 'id' | 'type' | 'role' | 'era'>): {
  variant: number;
  kind: WreckSpriteKind;
} {
  return { variant: plainHash(String(wreck.id)) % VARIANTS, kind: spriteKind(wreck) };
}

function spriteKind({ type, role, era }: Pick<Wreck, 'type' | 'role' | 'era'>): WreckSpriteKind {
  switch (type) {
    case 'vehicle':
      return era === '2030' || isTankRole(role) ? 'tank' : 'carrier';
    case 'artillery':
    case 'rocket':
    case 'aircraft':
    case 'robot':
    case 'drone':
      return type;
    default:
      return 'tank';
  }
}
