// Makes the clips of the game: `writeSoundBanks(folder)` leaves the scripts there that the battle page loads. Every
// sound is computed from a fixed seed, so that each build has the same.
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import * as blasts from './soundBanks/blasts.mjs';
import { toClip } from './soundBanks/clipFormat.mjs';
import * as flights from './soundBanks/flights.mjs';
import * as guns from './soundBanks/gunshots.mjs';
import * as handling from './soundBanks/handling.mjs';
import * as hits from './soundBanks/hits.mjs';

/** Samples per second: shots live from their highest tones, blasts and far things do without. */
const BRIGHT = 24_000;
const USUAL = 22_050;
const SOFT = 16_000;

/**
 * A sound named twice gives two clips that differ, since clipsOf calls it with another seed each
 * time.
 */
const once = (rate, ...sounds) => ({ rate, sounds });
const loop = (rate, sound) => ({ rate, sounds: [sound], loops: true });

/**
 * The order is part of the sound: clipsOf takes its seed from the place of a kind in its bank.
 * Cannon, at place 3, is made with 3007 and 3307; a kind put in before it would change it and all
 * that follow. New kinds at the end leave the others as they are.
 */
const MAIN = {
  rifle: once(USUAL, guns.rifle),
  vehicleGun: once(SOFT, guns.vehicleGun),
  autocannon: once(USUAL, guns.autocannon, guns.autocannon),
  cannon: once(USUAL, guns.cannon, guns.cannon),
  artillery: once(SOFT, guns.artillery),
  rocket: once(SOFT, guns.rocket),
  rocketFlyby: loop(SOFT, flights.rocketFlyby),
  labCannon: once(USUAL, guns.labCannon),
  labCiws: once(USUAL, guns.labCiws),
  labReload: once(SOFT, handling.labReload),
  reload: once(USUAL, handling.reload),
  impact: once(SOFT, hits.impact),
  metal: once(USUAL, hits.metal, hits.metal),
  ricochet: once(USUAL, hits.ricochet, hits.ricochet),
  stone: once(USUAL, hits.stone, hits.stone),
  mud: once(SOFT, hits.mud, hits.mud),
  water: once(USUAL, hits.water),
  labMetal: once(USUAL, hits.labMetal),
  labEarth: once(SOFT, hits.labEarth),
  explosion: once(SOFT, blasts.explosion),
  earthBlast: once(SOFT, blasts.earthBlast),
  artilleryBlast: once(SOFT, blasts.artilleryBlast),
  barrage: once(SOFT, blasts.barrage),
  destruction: once(SOFT, blasts.destruction),
  demolition: once(SOFT, blasts.demolition),
};

/**
 * Places count from 0 again in each bank, so these two have the seeds 7 and 1007.
 */
const JETS = { jet1970: once(USUAL, flights.jet1970), jet2030: once(SOFT, flights.jet2030) };

/**
 * The cannons of the factions come first, so one more faction moves every later kind to another
 * seed.
 */
const MODERN = {
  ...Object.fromEntries(
    Object.entries(guns.factionCannons).map(([faction, sound]) => [
      `cannon2030_${faction}`,
      once(BRIGHT, sound),
    ]),
  ),
  artillery2030: once(SOFT, guns.artillery2030),
  machineSniper: once(BRIGHT, guns.machineSniper),
  crawlerGun: once(USUAL, guns.crawlerGun),
  stickyLaunch: once(USUAL, guns.stickyLaunch),
  microLaunch: once(USUAL, guns.microLaunch),
  rocketJet2030: loop(SOFT, flights.rocketJet2030),
  shieldMetal: once(SOFT, hits.shieldMetal),
};

/**
 * Most of these loop or are short actions of handling; the breath makes do with the lowest rate of
 * all.
 */
const DETAIL = {
  detailMotor: loop(SOFT, handling.detailMotor),
  detailTracks: loop(SOFT, handling.detailTracks),
  detailRotor: loop(SOFT, handling.detailRotor),
  detailSteps: loop(SOFT, handling.detailSteps),
  detailBreath: loop(11_025, handling.detailBreath),
  detailAction: once(SOFT, handling.detailAction),
  detailHeavyAction: once(SOFT, handling.detailHeavyAction),
  detailBolt: once(SOFT, handling.detailBolt),
  detailCasing: once(SOFT, handling.detailCasing),
  detailHeavyCasing: once(SOFT, handling.detailHeavyCasing),
  detailPlant: once(SOFT, handling.detailPlant),
  detailRelease: once(SOFT, handling.detailRelease),
};

/** What is heard most has two clips. */
const CINEMATIC = {
  rifle: once(BRIGHT, guns.rifle, guns.rifle),
  heavyGun: once(BRIGHT, guns.heavyGun, guns.heavyGun),
};

const DEFENSE = { ciws: loop(BRIGHT, guns.ciws) };

/**
 * Each row holds the middle of the file name, the global that the script fills, and the kinds.
 * Rows can change places without changing a sound, because seeds depend only on the place within a
 * bank.
 */
const BANKS = [
  ['recordings', 'OrvaneRiVoRecordings', MAIN],
  ['jet-recordings', 'OrvaneRiVoRecordings', JETS],
  ['modern-recordings', 'OrvaneRiVoModernRecordings', MODERN],
  ['detail-recordings', 'OrvaneRiVoDetailRecordings', DETAIL],
  ['cinematic-recordings', 'OrvaneRiVoCinematicRecordings', CINEMATIC],
  ['defense-recordings', 'OrvaneRiVoDefenseRecordings', DEFENSE],
];

/** By the names under which the page finds them. */
export function soundBanks() {
  const banks = BANKS.map(([file, name, kinds]) => [file, name, mapped(kinds, clipsOf)]);
  // These have no kinds, only places in a list. Their seeds run 900, 1000, 1100 and so on, and the
  // first alone gets the higher rate.
  const shared = blasts.sharedBlasts.map((sound, i) =>
    toClip(sound(900 + 100 * i), { rate: i === 0 ? USUAL : SOFT }),
  );
  return [...banks, ['explosion-recordings', 'OrvaneRiVoExplosionRecordings', shared]];
}

/**
 * Keeps the keys and their order, and hands the place of each entry to the change as its second
 * argument.
 */
function mapped(record, change) {
  return Object.fromEntries(Object.entries(record).map(([key, value], i) => [key, change(value, i)]));
}

/**
 * What remains beside the sounds, the rate and perhaps the mark of a loop, goes unchanged to
 * toClip for each clip of the kind.
 */
function clipsOf({ sounds, ...format }, number) {
  // The steps of 1000 and 300 keep the seeds within a bank apart: the second clip of the kind at
  // place 2 gets 2307, the first at place 3 gets 3007.
  return sounds.map((sound, i) => toClip(sound(1000 * number + 300 * i + 7), format));
}

/**
 * The folder must exist already; scripts of the same names in it are overwritten.
 */
export function writeSoundBanks(folder) {
  for (const [file, name, bank] of soundBanks()) {
    // Two of them fill the same record. Browsers of any age read this, so it keeps to their language.
    const target = `globalThis.${name} || (globalThis.${name} = ${Array.isArray(bank) ? '[]' : '{}'})`;
    // Object.assign adds to what the global already holds, so recordings and jet-recordings can
    // load in either order. For the shared blasts the target is an array, which it fills by index.
    writeFileSync(
      join(folder, `orvane-rivo-${file}.js`),
      `Object.assign(${target}, ${JSON.stringify(bank)});\n`,
    );
  }
}
