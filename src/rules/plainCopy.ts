/** A deep copy of plain data. Absent members are dropped and numbers that are not finite become null. */
export function copy<T>(value: T): T {
  return JSON.parse(JSON.stringify(value));
}
