/*
 * Checks an unknown value as a complete running battle and throws at the first rule it breaks; it
 * returns nothing and changes nothing in the state. The actor index is checked early because it is
 * the reference for the later steps: actors in the lists and engineers in the laboratories must be
 * the very objects that the index holds. The queue check relies on types that the index check has
 * established. A last walk through everything reachable looks for numbers that are not finite.
 */
import { CONTROL_FIELDS } from '../../battle/state/eraControls';
import { COLLISION_MODES } from '../../rules/collision/collisionModes';
import { ERAS } from '../../rules/eras';
import { isCount, isNumber, isWhole } from '../../rules/outsideRecord';
import { ACTOR_LISTS, type Fields, failure, isRecord, ROOT_FIELDS } from './transferFormat';

const MOST_ENTRIES = 50_000;

/** Refuses whatever the battle's own functions could not go on with. */
export function validate(s: unknown): void {
  if (!isRecord(s)) throw failure('state record');
  // A battle of another machine is refused below, with that as the reason.
  const unknown = Object.keys(s).find((name) => !ROOT_FIELDS.has(name) && name !== 'network');
  if (unknown !== undefined) throw failure(`unknown state field ${unknown}`);
  checkScalars(s);
  // Must come before the lists, the world and the queue: the first two compare against this map,
  // and `checkQueue` casts `queued` and `planQueue` without testing them again.
  const index = checkIndex(s);
  for (const name of ACTOR_LISTS) checkActors(s[name], name, index);
  checkWorld(s, index);
  checkQueue(s);
  checkControls(s);
  checkNumbers(s);
}

function checkScalars(s: Fields): void {
  const { phase, isReplay, network, elapsed, randomState, activeEra, collisionMode, navigationProfile } = s;
  const isLive = oneOf(phase, ['running', 'targeting', 'victory', 'defeat', 'draw']);
  if (!isLive || isReplay || network !== undefined) throw failure('not a complete live simulation');
  // The random state must fit 32 unsigned bits, both ends included: 0 and 4294967295 pass,
  // 4294967296 does not.
  if (!isAmount(elapsed) || !isWhole(randomState, 0, 2 ** 32 - 1)) throw failure('clock or RNG');
  if (![s.sequence, s.eventSequence, s.actorSequence].every((value) => isCount(value)))
    throw failure('sequence');
  const isControlled = oneOf(activeEra, ERAS) && oneOf(collisionMode, COLLISION_MODES);
  if (!isControlled) throw failure('control profile');
  // `undefined` is in the list on purpose: a state without a navigation profile is accepted, but
  // `null` is not.
  if (!oneOf(navigationProfile, [undefined, 'desktop', 'mobile-reserved']))
    throw failure('navigation profile');
}

function oneOf(value: unknown, values: readonly unknown[]): boolean {
  return values.includes(value);
}

export function isAmount(value: unknown): value is number {
  return isNumber(value) && value >= 0;
}

/** Looks at the gaps of a list too, which `every` passes over. */
export function isFilledWith(list: readonly unknown[], test: (value: unknown) => boolean): boolean {
  for (const value of list) if (!test(value)) return false;
  return true;
}

function isId(id: unknown): boolean {
  // Text ids have 1 to 160 characters; other ids must be counts. The empty text is refused.
  return typeof id === 'string' ? id.length >= 1 && id.length <= 160 : isCount(id);
}

type Index = Map<unknown, unknown>;

function checkIndex({ actorIndex, queued, planQueue }: Fields): Index {
  const indexed = actorIndex instanceof Map && actorIndex.size <= MOST_ENTRIES;
  const queues = queued instanceof Set && queued.size <= MOST_ENTRIES && isList(planQueue);
  if (!indexed || !queues) throw failure('index or queue');
  for (const [id, a] of actorIndex) {
    // The key and the actor's own id must be strictly equal, so an actor with id 7 under the key
    // `'7'` is refused.
    const isActor = isId(id) && isRecord(a) && a.id === id && (a.team === 0 || a.team === 1);
    if (!isActor || !isPlace(a)) throw failure('actor index reference');
  }
  return actorIndex;
}

function isList(value: unknown): value is unknown[] {
  return Array.isArray(value) && value.length <= MOST_ENTRIES;
}

/**
 * `Number.isFinite` converts nothing, so a coordinate given as text fails along with NaN and the
 * infinities.
 */
export function isPlace(value: unknown): boolean {
  return isRecord(value) && Number.isFinite(value.x) && Number.isFinite(value.y);
}

function checkActors(list: unknown, name: string, index: Index): void {
  if (!isList(list)) throw failure(`actor bucket ${name}`);
  const ids = new Set<unknown>();
  for (const a of list) {
    // Identity matters here, not equal content: a copy of an indexed actor would drift apart from
    // the one found through the index. `ids` starts empty for each list and refuses an actor named
    // twice in it.
    const isIndexed = isRecord(a) && isId(a.id) && !ids.has(a.id) && index.get(a.id) === a;
    if (!isIndexed) throw failure(`bucket reference ${name}`);
    ids.add(a.id);
  }
}

function checkWorld({ research, bases, formations, projectiles, events }: Fields, index: Index): void {
  // This local `isWhole` is a flag and hides the imported range check of the same name within the
  // function.
  const isWhole =
    Array.isArray(research) && research.length === 6 && Array.isArray(bases) && bases.length === 2;
  if (!isWhole || ![formations, projectiles, events].every(Array.isArray)) throw failure('world collections');
  for (const lab of research) {
    if (!isRecord(lab)) throw failure('world collections');
    const { engineer } = lab;
    // A dead engineer may be absent from the index. Once he is alive, or his id is found there,
    // the index must hold this same object: a dead engineer with id `unit_3` fails if another
    // record is indexed under `unit_3`.
    const counts = isRecord(engineer) && (engineer.alive || index.has(engineer.id));
    if (counts && index.get(engineer.id) !== engineer) throw failure('engineer reference');
  }
}

function checkQueue(s: Fields): void {
  const queued = s.queued as Set<unknown>;
  const waiting = new Set(s.planQueue as unknown[]);
  // Equal sizes and one-way membership together prove that both sets hold the same ids. Repeats in
  // `planQueue` collapse first, so `[4, 4, 9]` matches a `queued` of 4 and 9.
  const isWhole = waiting.size === queued.size && [...waiting].every((id) => isId(id) && queued.has(id));
  if (!isWhole) throw failure('queue membership');
}

function checkControls({ eraControls, barracksPassThrough, dangerRadius, navigationProfile }: Fields): void {
  const isWhole = ERAS.every((era) => {
    const controls = isRecord(eraControls) ? eraControls[era] : null;
    // Each control must be the record's own member; an inherited one does not count. Only its
    // presence is tested here, not its value.
    return isRecord(controls) && CONTROL_FIELDS.every((name) => Object.hasOwn(controls, name));
  });
  if (!isWhole) throw failure('era controls');
  const flags = [barracksPassThrough, dangerRadius];
  if (!flags.every((flag) => typeof flag === 'boolean')) throw failure('tactical flags');
  // Both flags are known to be booleans by now, so under this profile passing means that both are
  // `false`.
  if (navigationProfile === 'mobile-reserved' && flags.includes(true)) throw failure('mobile policy');
}

/** Each container once: records hold each other. */
function checkNumbers(s: Fields): void {
  // The set is both the list of work and the memory of what was seen. Cycles therefore end, and
  // deep nesting costs no call stack.
  const found = new Set<object>([s]);
  // `name` serves the error text and also decides the one exception: positive infinity passes only
  // as a member called `physicsProgressDistance`. NaN and negative infinity fail even there, and
  // so does infinity as a map or set entry.
  const check = (value: unknown, name: string) => {
    if (typeof value === 'object' && value !== null) found.add(value);
    if (typeof value !== 'number' || Number.isFinite(value)) return;
    // Nobody has come nearer to his goal yet.
    if (name === 'physicsProgressDistance' && value === Number.POSITIVE_INFINITY) return;
    throw failure(`nonfinite field ${name}`);
  };
  // Whatever is added meanwhile has its turn too.
  for (const container of found) {
    if (container instanceof Map) {
      for (const [key, value] of container) {
        check(key, 'map key');
        check(value, 'map value');
      }
    } else if (container instanceof Set) for (const value of container) check(value, 'set value');
    else for (const [name, value] of Object.entries(container)) check(value, name);
  }
}
