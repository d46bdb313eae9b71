const none: Readonly<Record<string, unknown>> = Object.freeze({});

/** The fields of a value from storage, a peer or a caller; none when it holds no record. */
export function fieldsOf(value: unknown): Readonly<Record<string, unknown>> {
  return typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : none;
}
