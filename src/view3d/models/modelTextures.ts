/*
 * Makes the textures of models and wrecks from painted canvases and shares them by key until
 * `releaseTextures`. A look gets its painted atlas at once; a designer's picture loads in the
 * background and is put into the same texture object, so materials that hold it need no change.
 */
import { CanvasTexture, ImageLoader, SRGBColorSpace, type Texture } from 'three';
import { modelTextures } from '../../rules/settings/gameSettings';
import { ATLAS_SIZE } from './atlasMapping';
import { atlas, atlasKey } from './atlasPainter';
import { type ModelStore, releaseAll, shared } from './modelStore';
import type { Appearance } from './modelTypes';
import { paintSwatch } from './paintSwatch';
import { burntMetal } from './wreckModels';

const textures: ModelStore<Texture> = new Map();

/** The shared atlas of a look: painted, and replaced by a designer's picture once that has loaded. */
export function texture(look: Appearance): Texture {
  const path = look.personal ? '' : designerPath(look);
  // The path is part of the key, so looks painted alike but with different pictures don't share a
  // texture.
  const key = path ? `${path} ${atlasKey(look)}` : atlasKey(look);
  return shared(textures, key, () => {
    const painted = textureOf(atlas(look));
    painted.anisotropy = 2;
    // An empty path doesn't match the pattern, so nothing is loaded for it.
    if (SAFE_PATH.test(path)) loadPicture(path, key, painted);
    return painted;
  });
}

export function wreckTexture(): Texture {
  return shared(textures, 'burnt-wreck', () => textureOf(burntMetal()));
}

/** The player's own paint, for figures of plain boxes. */
export function paintTexture(look: Appearance): Texture {
  const key = `personal-${look.paint.join('')}${look.pattern}`;
  return shared(textures, key, () => textureOf(paintSwatch(look)));
}

export function releaseTextures(): void {
  releaseAll(textures);
}

function textureOf(canvas: HTMLCanvasElement): Texture {
  const made = new CanvasTexture(canvas);
  made.colorSpace = SRGBColorSpace;
  // Whoever releases a material leaves this texture to its owner.
  made.userData.sharedLowModel = true;
  return made;
}

function designerPath({ faction, era, role }: Appearance): string {
  const roles = modelTextures[faction]?.[era];
  return roles && Object.hasOwn(roles, role) ? roles[role] : '';
}

/**
 * The middle part allows no dot, so `..` can't match.
 */
const SAFE_PATH = /^textures\/models\/low\/[\w/-]+\.png$/;

function loadPicture(path: string, key: string, painted: Texture): void {
  // After a release the key is empty or holds a newer texture; a late picture is then ignored.
  const stillShown = () => textures.get(key) === painted;
  new ImageLoader().load(
    path,
    (picture) => {
      if (!stillShown()) return;
      if (picture.width !== ATLAS_SIZE || picture.height !== ATLAS_SIZE) {
        painted.userData.error = '贴图必须为1024×1024 PNG';
        return;
      }
      painted.image = picture;
      painted.needsUpdate = true;
      painted.userData.loaded = true;
    },
    undefined,
    () => {
      if (stillShown()) painted.userData.error = '贴图读取失败，保留程序涂装';
    },
  );
}
