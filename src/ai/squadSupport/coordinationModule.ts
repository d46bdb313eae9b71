// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

export const OrvaneRiVoCoordination = { tick(): void {}, cancel(): void {} };
