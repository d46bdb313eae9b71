export interface AwaitedPlayers {
  /** Who has a seat now. Whoever was not among them before has half a minute to come. */
  expect(players: readonly string[]): void;
  arrived(player: string): void;
}

const ARRIVAL_MS = 30_000;

/** Waits for players to come to their seats. */
export function awaitPlayers(missed: (player: string) => void): AwaitedPlayers {
  const awaited = new Map<string, NodeJS.Timeout>();
  return {
    expect(players) {
      for (const [player, patience] of awaited) {
        if (players.includes(player)) continue;
        clearTimeout(patience);
        awaited.delete(player);
      }
      for (const player of players) {
        if (!awaited.has(player)) awaited.set(player, setTimeout(missed, ARRIVAL_MS, player));
      }
    },
    arrived: (player) => clearTimeout(awaited.get(player)),
  };
}
