/*
 * Gathers the constants and functions of the modules that describe the ground into one object,
 * which holds the same references and adds no logic of its own. The type is read off the object,
 * so an entry added or dropped here changes both together.
 */
import { bedAt, buildings, CELL, EXPANSION, HEIGHT, hills, rocks, SCALE, WIDTH } from './battlefieldLayout';
import { boundary, boundsAt, constrain, inside, verticalBoundsAt } from './battlefieldOutline';
import { heightAt, movementFactor, sample } from './groundHeight';
import { surfaceAt, surfacePatches } from './groundSurface';
import { passable, segmentPassable } from './passability';
import { nearest } from './pathGrid';
import { navigator, plan } from './routePlanner';
import { certifiedSlope } from './slopeBound';

export const OrvaneRiVoTerrain = {
  SCALE,
  EXPANSION,
  WIDTH,
  HEIGHT,
  CELL,
  hills,
  rocks,
  buildings,
  boundary,
  certifiedSlope,
  surfacePatches,
  heightAt,
  sample,
  movementFactor,
  inside,
  constrain,
  boundsAt,
  verticalBoundsAt,
  passable,
  segmentPassable,
  nearest,
  plan,
  navigator,
  surfaceAt,
  bedAt,
};

export type Terrain = typeof OrvaneRiVoTerrain;
