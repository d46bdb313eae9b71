/** What a drawn model tells about its gun. */
export interface WeaponLook {
  /** The model's role: "heavy" for every vehicle of 2030. */
  role?: string;
  tank?: { barrel?: number; gunHeight?: number };
}

interface Drawing {
  OrvaneRiVoRenderOptions?: { detail?: string };
  OrvaneRiVoMiniatures?: { appearance(actor: object): WeaponLook };
}

// A worker draws nothing and lacks both tables; a page makes them after the rules have loaded, and players
// change the style at any time. So both are looked up at each call.
const drawing = globalThis as Drawing;

export function drawnStyle(): string | undefined {
  return drawing.OrvaneRiVoRenderOptions?.detail;
}

export function drawnLook(actor: object): WeaponLook | undefined {
  return drawing.OrvaneRiVoMiniatures?.appearance(actor);
}
