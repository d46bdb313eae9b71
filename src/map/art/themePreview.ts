// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

export function preview(id: string): string {
  return '';
}
