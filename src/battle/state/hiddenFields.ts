/** Fields that a copy of the battle, and so a save, doesn't carry. */
export const HIDDEN_FIELDS = [
  'nav',
  'actorIndex',
  'queued',
  'physicsRuntime',
  'barracksPassThrough',
  'dangerRadius',
] as const;
