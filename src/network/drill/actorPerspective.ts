import type { Actor, OwnerId } from '../../records/battleTypes';

/** Shows the actors of a battle to a player on the right side, to whom his own side is team 0. */
export type Perspective = (actor: Actor) => Actor;

const RAW = Symbol('actor of the battle');
const PLAYER = Symbol('player');

interface Seen {
  [RAW]: Record<string, unknown>;
  [PLAYER]: OwnerId;
}

/**
 * For each field of an actor one that reads and writes the battle's own record. That record must not be the prototype of
 * a view: every actor would become a record of a kind of its own, and the battle ten times as slow.
 */
const reading: object = Object.create(Object.prototype, {
  team: {
    get(this: Seen): unknown {
      return otherSide(this[RAW].team);
    },
    set(this: Seen, team: unknown) {
      this[RAW].team = otherSide(team);
    },
  },
  known: through('enemyKnown'),
  enemyKnown: through('known'),
  owner: {
    get(this: Seen): unknown {
      const { owner, team, networkOwner } = this[RAW];
      if (owner === 0 || owner === 1) return 1 - owner;
      return team === 1 ? this[PLAYER] : networkOwner;
    },
    set(this: Seen, value: unknown) {
      this[RAW].owner = value;
    },
  },
  toJSON: {
    value(this: Seen): object {
      const { team, known, enemyKnown, owner } = this as Seen & Partial<Actor>;
      return { ...this[RAW], team, known, enemyKnown, owner };
    },
  },
});

/** The same actor always looks the same: pages remember whom they have drawn. */
export function createPerspective(player: OwnerId): Perspective {
  const seen = new WeakMap<Actor, Actor>();
  const kind = Object.create(reading, { [PLAYER]: { value: player } });
  return (actor) => {
    let view = seen.get(actor);
    if (!view) {
      for (const name of Object.keys(actor)) {
        if (!(name in reading)) Object.defineProperty(reading, name, through(name));
      }
      view = Object.create(kind, { [RAW]: { value: actor } }) as Actor;
      seen.set(actor, view);
    }
    return view;
  };
}

function through(name: string): PropertyDescriptor {
  return {
    get(this: Seen): unknown {
      return this[RAW][name];
    },
    set(this: Seen, value: unknown) {
      this[RAW][name] = value;
    },
  };
}

function otherSide(team: unknown): unknown {
  return team === 0 || team === 1 ? 1 - team : team;
}

/** The actors of a battle by their ids, as they are seen. */
export class SeenActors {
  readonly #actors: ReadonlyMap<string, Actor>;
  readonly #see: Perspective;

  constructor(actors: ReadonlyMap<string, Actor>, see: Perspective) {
    this.#actors = actors;
    this.#see = see;
  }

  get size(): number {
    return this.#actors.size;
  }

  get(id: string): Actor | undefined {
    const actor = this.#actors.get(id);
    return actor && this.#see(actor);
  }

  has(id: string): boolean {
    return this.#actors.has(id);
  }

  keys(): IterableIterator<string> {
    return this.#actors.keys();
  }

  *values(): IterableIterator<Actor> {
    for (const actor of this.#actors.values()) yield this.#see(actor);
  }

  *entries(): IterableIterator<[string, Actor]> {
    for (const [id, actor] of this.#actors) yield [id, this.#see(actor)];
  }

  [Symbol.iterator](): IterableIterator<[string, Actor]> {
    return this.entries();
  }
}
