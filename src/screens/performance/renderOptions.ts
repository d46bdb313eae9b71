export type ShadowMode = 'none' | 'ground' | 'realtime';
export type ModelDetail = 'basic' | 'low' | 'realistic';
export type ModelMaterial = 'efficient' | 'plastic' | 'glass' | 'metal';
export type WreckMode = 'off' | 'simple' | 'realistic';

/** What the player wants to see drawn. One record per page, changed in place and read at every use. */
export interface RenderOptions {
  effects: boolean;
  smoke: boolean;
  blackSmoke: boolean;
  bullets: boolean;
  shells: boolean;
  rockets: boolean;
  artillery: boolean;
  fire: boolean;
  sparks: boolean;
  shadows: ShadowMode;
  detail: ModelDetail;
  material: ModelMaterial;
  fogColor: string;
  antialias: number;
  /** A name of the style table; any other text counts as "none". */
  renderStyle: string;
  groundMist: boolean;
  thickFog: boolean;
  highResolution: boolean;
  smoothMotion: boolean;
  highQualityShadows: boolean;
  wrecks: WreckMode;
}
