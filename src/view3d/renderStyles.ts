// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

/** The filter is a CSS text, empty for none. */
export const styles: Readonly<Record<string, { label: string; filter: string }>> = {
  none: { label: '', filter: '' },
};
