/*
 * Builds a battle's record in three steps: the visible fields with their opening values, then the
 * hidden fields and the control accessors, then the regiments, laboratories and formations. The
 * order counts, because actors are entered in the battle's index, which has to exist before the
 * first of them is made. Fields that get a value only later are listed as undefined from the
 * start, so that battles keep one shape in the engine. Lists and records that a battle changes are
 * made anew for each one.
 */
import type {
  Base,
  BattleState,
  CollisionMode,
  Contact,
  EraControls,
  FireMission,
  Lab,
  Point,
  ResearchSite,
  Team,
} from '../../records/battleTypes';
import { EXPANSION } from '../../rules/battlefield/battlefieldLayout';
import { navigator } from '../../rules/battlefield/routePlanner';
import { desktopRuntime } from '../../rules/collision/runtimes';
import { emptyLosses } from '../../rules/combat/combatDamage';
import { performance, setup } from '../../rules/settings/gameSettings';
import { setCount } from '../opening/formationGroups';
import { addRegiment } from '../reinforcement/addRegiment';
import { actor } from './actorFactory';
import { BASE_IDS, BASES, CAPTURE_RADIUS, CAPTURE_SECONDS, LAB_HEALTH, MINES } from './battleTables';
import { createEraControls, defineControlFields } from './eraControls';
import { setContacts } from './forces';
import type { HIDDEN_FIELDS } from './hiddenFields';

/** A new battle in phase "deployment": the left side's five regiments stand ready. Draws nothing by chance. */
export function create(seed = 20260927): BattleState {
  const s = withHiddenFields(openingRecord(seed));
  // The strongpoints are created active and known; this switches them off and leaves their health
  // alone.
  setContacts(s, false);
  for (let baseGroup = 0; baseGroup < 5; baseGroup++) addRegiment(s, baseGroup, false);
  // In the order of `MINES`, so `research[0]` is `west_1`. The engineers have ids of their own,
  // and the actor sequence stays at the 300 of the regiments.
  s.research = MINES.map((site) => createLab(s, site));
  // In `PARTITIONS` a count of 5 gives each regiment a formation of its own.
  setCount(s, 5);
  return s;
}

/**
 * What `openingRecord` has to supply. The compiler reports a required field that is missing there,
 * while the hidden fields and the controls are added afterwards.
 */
type VisibleRecord = Omit<BattleState, (typeof HIDDEN_FIELDS)[number] | keyof EraControls>;

/**
 * Works on the record itself and not on a copy: a spread would lose the hidden fields and turn the
 * control accessors into plain values.
 */
function withHiddenFields(visible: VisibleRecord): BattleState {
  const s = visible as BattleState;
  // Properties defined this way aren't enumerable, so a spread, `Object.keys` and a structured
  // clone pass over them; `checkpoint` has to name those it saves. The first three can't be
  // assigned again, only filled or cleared, as `restoreCheckpoint` does with the index.
  Object.defineProperties(s, {
    nav: { value: navigator() },
    actorIndex: { value: new Map() },
    queued: { value: new Set() },
    physicsRuntime: { value: desktopRuntime, writable: true },
    barracksPassThrough: { value: true, writable: true },
    dangerRadius: { value: true, writable: true },
  });
  // The accessors read `eraControls` and `activeEra`, which the record already has. Unlike the
  // hidden fields they are enumerable, and `checkpoint` deletes them from its copy.
  defineControlFields(s);
  return s;
}

/**
 * The values here also decide what `keepsKinds` checks in a save: a field with a list or a record
 * must have the same kind there, one that is null or undefined here may hold anything.
 */
function openingRecord(seed: number): VisibleRecord {
  // Made ahead of the record so that `fire` and the entry for the active era 1970 are one object:
  // a change through either shows in both.
  const fires = { '1970': createFireMission(), '2030': createFireMission() };
  const { artillery, rocket, scouts, modernWaves } = setup;
  return {
    mapId: 'dunes',
    faction: null,
    enemyFaction: 'usa',
    playerName: '',
    opponentName: '',
    difficulty: 'normal',
    aiEnabled: true,
    matchEnabled: false,
    deploymentLimits: { artillery, rocket, scouts, modernWaves },

    phase: 'deployment',
    elapsed: 0,
    nextFollow: 0,
    nextVision: 0,
    nextTacticCheck: 0,
    nextAim: 0,
    result: null,
    firstCombatAt: null,
    sequence: 0,

    randomState: seed >>> 0,
    actorSequence: 0,
    eventSequence: 0,
    events: [],

    units: [],
    enemies: [],
    scouts: [],
    supportUnits: [],
    autonomous: [],
    flights: [],
    airborneTeams: [],

    collisionMode: performance.collision as CollisionMode,
    sightBlocking: performance.sightBlocking,
    navigationTests: { barracksPassThrough: true, dangerRadius: true },
    planQueue: [],

    formations: [],
    count: 5,
    eraGroups: { '1970': { count: 5 }, '2030': { count: 1 } },
    activeEra: '1970',
    selectedFormation: null,
    inputMode: { kind: 'none' },
    eraControls: createEraControls(),

    bases: BASES.map(createBase),
    research: [],
    contacts: createContacts(),
    techUnlocked: { 0: false, 1: false },

    nextReinforcement: 100,
    batchId: 0,
    enemyBatchId: 0,
    modernBatches: [0, 0],
    enemyGroups: [],
    pendingSupport: [],
    fires,
    fire: fires['1970'],
    enemyFireMission: createFireMission(),
    reconSupport: { charges: 2, capacity: 2, rechargeSeconds: 200, rechargeAt: null },
    scoutSlots: [],
    enemyScoutSlots: [],
    recoveredScoutPeople: 0,

    losses: emptyLosses(),
    friendlyLosses: emptyLosses(),
    enemyLosses: emptyLosses(),
    defeatScoreLosses: [{}, {}],
    projectiles: [],
    wrecks: [],
    hitEffects: [],

    // What is first set later on.
    setupEnemyFaction: undefined,
    eraChoices: undefined,
    initialStrategy: undefined,
    opponentPersona: undefined,
    aiProfile: undefined,
    navigationProfile: undefined,
    personalProfiles: undefined,
    delegated: undefined,
    hostedEver: undefined,
    scoutPlan: undefined,
    aiControls: undefined,
    reinforcementClocks: undefined,
    pendingOwnReinforcement: undefined,
    pendingEnemyReinforcement: undefined,
    spawnOrigins: undefined,
    supportEntitlement: undefined,
    supportSerial: undefined,
    supportModern: undefined,
    batteryCursor: undefined,
    researchLost: undefined,
    nextScoutReplacement: undefined,
    nextLabAssault: undefined,
    nextSpawnRetry: undefined,
    nextDangerCheck: undefined,
    nextCoordinationAt: undefined,
    nextModernTick: undefined,
    lastModernTick: undefined,
    nextEnemyFirePlan: undefined,
    dangerZones: undefined,
    launchWarnings: undefined,
    airshow: undefined,
    targetBeams: undefined,
    machineAnchors: undefined,
    deathVision: undefined,
    cleanupAt: undefined,
    stalemateAt: undefined,
    finale: undefined,

    // What several players add.
    networkRoster: undefined,
    networkFactionState: undefined,
    networkEnemyFormations: undefined,
    networkEnemyControls: undefined,
    opponentPlayerName: undefined,
    enemyReconSupport: undefined,
  };
}

/**
 * Each side knows its own barracks from the start and not the other's: those of team 0 begin with
 * `known` true and `enemyKnown` false, those of team 1 the other way round.
 */
function createBase({ x, y, team }: Point & { team: Team }): Base {
  return {
    x,
    y,
    team,
    id: BASE_IDS[team],
    type: 'base',
    health: 8000,
    maxHealth: 8000,
    captureProgress: 0,
    captureRadius: CAPTURE_RADIUS,
    captureSeconds: CAPTURE_SECONDS,
    captureState: 'idle',
    attackers: 0,
    defenders: 0,
    capturedBy: null,
    active: true,
    known: team === 0,
    enemyKnown: team === 1,
    staffBlocked: undefined,
    lastHitAt: undefined,
    assaultSquad: undefined,
    assaultCompleted: undefined,
    breachAt: undefined,
  };
}

/**
 * New objects for each battle, because `setContacts` changes them in place.
 */
function createContacts(): Contact[] {
  return [
    {
      id: 'contact1',
      x: 1280 * EXPANSION,
      y: 530 * EXPANSION,
      radius: 150,
      active: true,
      known: true,
      health: 1500,
    },
    {
      id: 'contact2',
      x: 1610 * EXPANSION,
      y: 235 * EXPANSION,
      radius: 140,
      active: true,
      known: true,
      health: 1500,
    },
  ];
}

/** The engineer waits in the barracks: he is indexed, but in none of the battle's lists. */
function createLab(s: BattleState, { id, label, team, x, y }: ResearchSite): Lab {
  // Only the coordinates are taken over, so an engineer who walks off doesn't move the shared
  // entry in `BASES`. While the status is "waiting", `engineersAtWork` leaves him out, and so does
  // `livingActors`.
  const home = BASES[team];
  return {
    id,
    label,
    team,
    x,
    y,
    status: 'waiting',
    owner: null,
    build: 0,
    research: 0,
    health: LAB_HEALTH,
    maxHealth: LAB_HEALTH,
    hold: 0,
    engineer: actor(s, { id: `eng_${id}`, type: 'engineer', team, x: home.x, y: home.y }),
    engineerRespawnAt: undefined,
    batteries: undefined,
    known: undefined,
    enemyKnown: undefined,
    lastHitAt: undefined,
    assaultSquad: undefined,
    assaultCompleted: undefined,
    breachAt: undefined,
    labId: undefined,
    active: undefined,
  };
}

/**
 * Each call gives a mission with its own list of zones; the two eras and the enemy must not share
 * one.
 */
function createFireMission(): FireMission {
  return { enabled: false, zones: [], cursor: 0 };
}
