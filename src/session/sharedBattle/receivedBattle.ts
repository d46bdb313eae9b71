import { OrvaneRiVoDesignModel } from '../../battle/battleModel';
import { nextWaveAt } from '../../battle/reinforcement/waveClocks';
import { ACTOR_LISTS } from '../../network/wire/actorLists';
import type { SeatState } from '../../network/wire/battlePackets';
import type { BattleState } from '../../records/battleTypes';
import { listOf } from '../../rules/outsideRecord';
import { copyFields } from './copyFields';
import { completeLabs, receiveActor } from './receivedActors';
import { receiveResult } from './receivedResult';

/** A battle of the page's own kind, as a snapshot tells it. Only frames move it. */
export function receiveBattle(received: SeatState): BattleState {
  const battle = OrvaneRiVoDesignModel.create(received.randomState);
  copyFields(battle, received);
  // A new battle has actors of its own.
  battle.actorIndex.clear();
  for (const list of ACTOR_LISTS) battle[list] = listOf(received[list]).map((a) => receiveActor(a as never));
  for (const list of [...ACTOR_LISTS, 'flights'] as const) {
    for (const actor of battle[list]) battle.actorIndex.set(actor.id, actor);
  }
  completeLabs(battle);
  battle.nextReinforcement = nextWaveAt(battle);
  battle.result = receiveResult(battle, battle.result);
  return battle;
}
