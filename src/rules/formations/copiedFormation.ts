import type { Formation } from '../../records/battleTypes';
import { copy } from '../plainCopy';

/**
 * A new formation that begins as a copy of another. The two share no record, nobody has a station in it yet, and it
 * neither arrives nor merges. Whatever `changes` leaves out it carries on, above all the order.
 */
export function copiedFormation(f: Formation, changes: Partial<Formation>): Formation {
  return {
    ...copy(f),
    incoming: false,
    orphan: false,
    merged: false,
    mergeInto: null,
    mergeGoal: null,
    stationSlots: [],
    ...changes,
  };
}

/** A wave on its way from the barracks: it has no order but to catch up, and no number that a player could call. */
export function arrivingFormation(f: Formation, changes: Partial<Formation>): Formation {
  return copiedFormation(f, {
    number: null,
    main: false,
    incoming: true,
    stationOrigin: null,
    jointSector: null,
    heldOffsets: null,
    defenseAnchor: null,
    lastContact: null,
    task: 'advance',
    orderTask: 'advance',
    stage: 'advance',
    shape: '分散',
    orderShape: '分散',
    hold: false,
    explicit: false,
    ...changes,
  });
}
