import type { BattleState, EnemyGroup, ScoutSlot } from '../../records/battleTypes';
import { WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { nearest } from '../../rules/battlefield/pathGrid';
import type { OpponentApi } from '../battleServices';
import { regiment } from './regiments';

const GROUPS = 5;

/** Fields the right side when a battle begins: five regiments, and scouts where the player has his. */
export function fieldForces(s: BattleState, api: OpponentApi): void {
  s.enemyGroups = Array.from({ length: GROUPS }, (_, number) => createGroup(number));
  for (const group of s.enemyGroups) regiment(s, group, api, false);
  s.enemyScoutSlots = s.scoutSlots.map((slot) => mirrored(slot));
  for (const slot of s.enemyScoutSlots) api.dispatchPatrol(s, slot, 1);
}

/** Its first plan makes a formation of it. */
export function createGroup(number: number): EnemyGroup {
  return { id: `enemy_group_${number}`, number, nextOrder: 0, goal: null };
}

function mirrored(slot: ScoutSlot): ScoutSlot {
  const { x, y } = nearest({ x: WIDTH - slot.x, y: slot.y }, 'infantry');
  return { ...slot, id: `enemy_${slot.id}`, x, y, scoutId: null };
}
