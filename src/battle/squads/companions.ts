// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, Team } from '../state/battleTypes';

export function autonomousOrders(s: BattleState): void {}

export function addAutonomous(s: BattleState, vehicles: Actor[], team: Team): void {}
