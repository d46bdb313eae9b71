// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

export function flag(id: string): string {
  return '';
}
