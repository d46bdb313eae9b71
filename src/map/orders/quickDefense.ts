/*
 * Runs a gesture in two steps: the start orders a regiment to defend where it stands, facing the
 * enemy, and the next tap may turn it. The pending defence links both steps and holds the state,
 * place and shape of the moment it began. Before a tap is used, it is checked against the battle
 * as it is now.
 */
import type { PendingDefense, QuickDefenseHandle } from '../../page/handles/orderHandles';
import type { SeenBattle } from '../../page/seenBattle';
import type { Formation, LayoutShape, Point } from '../../records/battleTypes';
import { bearing } from '../../rules/bearings';
import { isCommanded } from '../../rules/commandedBattle';
import { distance } from '../../rules/distances';

/** ms from the order, and again from the tap that turned it. */
const WINDOW = 1000;
/** A tap closer than this to the regiment's middle, in world units, gives no direction. */
const SAME_PLACE = 1;

export class QuickDefense implements QuickDefenseHandle {
  pending: PendingDefense | null = null;

  constructor(
    /** Asked each time: the battle on display is replaced during play. */
    readonly getState: () => SeenBattle,
    readonly center: (state: SeenBattle, formation: Formation) => Point,
    readonly enemy: () => Point,
    /** Only exactly false is a refusal. */
    readonly commit: (pending: PendingDefense, heading: number) => boolean | undefined,
    readonly clock = () => performance.now(),
  ) {}

  start(id: string): boolean {
    // An earlier gesture ends even if the new one cannot begin.
    this.pending = null;
    const state = this.getState();
    const formation = state.formations.find((candidate) => candidate.id === id);
    if (!formation || !isCommanded(state)) return false;
    const point = this.center(state, formation);
    const heading = bearing(point, this.enemy());
    const defense: PendingDefense = {
      state,
      id,
      era: formation.era,
      point,
      heading,
      shape: formation.orderShape || (state.commandOptions.defend as LayoutShape),
      expires: this.clock() + WINDOW,
      confirmed: false,
    };
    // The defence becomes pending only after the commit, so a refused order leaves no tap to be
    // caught; undefined passes as accepted.
    if (this.commit(defense, heading) === false) return false;
    this.pending = defense;
    return true;
  }

  /**
   * True tells the caller that the tap is used up, false that it is free for something else.
   */
  orient(point: Point): boolean {
    const { pending } = this;
    if (!pending || !this.lasts(pending)) {
      this.pending = null;
      return false;
    }
    // Once turned, further taps are swallowed until the limit passes, without a new order and
    // without extending the time.
    if (pending.confirmed) return true;
    pending.confirmed = true;
    pending.expires = this.clock() + WINDOW;
    // From (1000, 1000) a tap at (1000.5, 1000) is 0.5 away and keeps the heading; one at (1000,
    // 1500) is 500 away and orders a new one.
    if (distance(point, pending.point) > SAME_PLACE) {
      pending.heading = bearing(pending.point, point);
      this.commit(pending, pending.heading);
    }
    return true;
  }

  cancel(): void {
    this.pending = null;
  }

  /**
   * The state is compared by identity, so a replaced battle ends the gesture even if it holds the
   * same regiment. An unset active era fits a regiment of whatever era.
   */
  private lasts({ state, id, era, expires }: PendingDefense): boolean {
    return (
      this.getState() === state &&
      this.clock() < expires &&
      isCommanded(state) &&
      (!state.activeEra || state.activeEra === era) &&
      state.formations.some((formation) => formation.id === id && formation.era === era)
    );
  }
}
