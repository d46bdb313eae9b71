import { openDB } from 'idb';
import { type Checkpoint, checkpoint } from '../battle/state/checkpoint';
import type { LocalSideCheckpoint } from '../network/drill/drillTypes';
import { findElement } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';
import { accountId } from '../profile/platform/pageAccount';
import type { BattleState } from '../records/battleTypes';
import { claimMatch, goesOnElsewhere } from './matchClaim';
import { mountResumeButtons, showResume } from './resumeButton';

const STORE = 'match';
const KEY = 'last';

/** ms from one save of a running battle to the next. */
export const SAVE_INTERVAL = 20_000;

/** The one battle that this device keeps, with the match of the account that it counts for. */
export interface SoloResumeRecord {
  record: Checkpoint | LocalSideCheckpoint;
  token: string | null;
  identity: string | null;
}

/** Makes the resume buttons and opens the store. */
export async function openLocalSave(page: BattlePage): Promise<void> {
  mountResumeButtons(page);
  try {
    const database = await openDB(databaseName(), 1, {
      upgrade: (made) => void made.createObjectStore(STORE),
      blocking() {
        // Another page wants to change the store; saving ends quietly here.
        page.saveDB?.close();
        page.saveDB = null;
      },
    });
    page.saveDB = database;
  } catch (error) {
    saveError(page, error);
  }
  await lookForSave(page);
}

/** Other pages of the player save and delete, too. */
export async function lookForSave(page: BattlePage): Promise<void> {
  try {
    page.savedSolo = Boolean(await page.saveDB?.count(STORE, KEY));
    showResume(page);
  } catch (error) {
    saveError(page, error);
  }
}

/** Saves the player's battle, or with `clear` deletes what is saved. */
export async function writeSolo(page: BattlePage, clear = false): Promise<void> {
  const { saveDB } = page;
  if (!saveDB) return;
  const record = clear ? null : savedBattle(page);
  if (!clear && !(record && (ownsSave(page) || reopenMatch(page)))) return;
  const { rewardToken: token, rewardIdentity: identity } = page;
  try {
    // The save holds the battle's own records: they are copied here, before anybody can change them again.
    const writing = saveDB.transaction(STORE, 'readwrite');
    page.saveBusy = true;
    const change = clear ? writing.store.delete(KEY) : writing.store.put({ record, token, identity }, KEY);
    // A page that closes never hears that the change is done, and without this it would be undone.
    writing.commit?.();
    await Promise.all([change, writing.done]);
    page.saveBusy = false;
    page.savedSolo = !clear;
    page.saveRefused = false;
    showResume(page);
  } catch (error) {
    saveError(page, error);
  }
}

/**
 * Whether the save is this page's to write. A battle whose match is over could not be restored, and would take the place
 * of another page's; one that goes on elsewhere is newer there.
 */
export function ownsSave(page: BattlePage): boolean {
  return isOpenMatch(page, page.rewardToken) && !goesOnElsewhere(page);
}

/** The match was closed for another page's battle. Once that is over, the one here counts again: answers whether it does. */
function reopenMatch(page: BattlePage): boolean {
  const { account, rewardToken } = page;
  if (account.currentMatch || !rewardToken || goesOnElsewhere(page)) return false;
  // The match was known by its token. So the account refuses one that was played to its end while this page slept.
  page.rewardIdentity ??= rewardToken;
  page.rewardToken = account.beginMatch(page.rewardIdentity) || null;
  return page.rewardToken !== null;
}

/** Whether the account still waits for the end of that match. Another page may have begun the next one. */
export function isOpenMatch({ account }: BattlePage, token: string | null): boolean {
  account.catchUp();
  return token !== null && account.currentMatch?.token === token;
}

export async function readSolo(page: BattlePage): Promise<SoloResumeRecord | undefined> {
  const saved = await page.saveDB?.get(STORE, KEY);
  // Another page of this device may have played that battle to its end.
  page.savedSolo = saved !== undefined;
  showResume(page);
  return saved;
}

/** The player has ended a battle himself. Its save goes too, unless by now it is that of another one. */
export async function forgetSolo(
  page: BattlePage,
  isIt: (saved: SoloResumeRecord) => boolean,
): Promise<void> {
  try {
    const saved = await readSolo(page);
    if (!saved || !isIt(saved)) return;
    claimMatch(page, saved.token);
    closeMatch(page, saved.token);
    await writeSolo(page, true);
  } catch (error) {
    saveError(page, error);
  }
}

/**
 * Left open, the match would keep the battles of other pages from being saved. An empty one is settled in its place: the
 * account takes no battle up again that was settled, and that of one's own room may begin anew.
 */
function closeMatch(page: BattlePage, token: string | null): void {
  const { account } = page;
  const empty = isOpenMatch(page, token) && account.beginMatch();
  if (empty) account.settle(empty, { outcome: 'defeat', elapsed: 0, abandoned: true });
}

/** The player goes on with the battle of this page. One that he has only called up on another page makes room for it. */
export async function reclaimSave(page: BattlePage): Promise<void> {
  await forgetSolo(page, (saved) => saved.token !== page.rewardToken && !hasGoals(saved));
  await writeSolo(page);
}

function hasGoals({ record }: SoloResumeRecord): boolean {
  return 'side' in record ? !record.opening : record.data.phase !== 'targeting';
}

export function saveError(page: BattlePage, error?: unknown): void {
  page.saveBusy = false;
  const button = findElement('resumeSolo');
  if (button) button.title = '本机存档不可用，请勿关闭游戏';
  console.warn('本机续局存档不可用', error);
}

/** Every account of the platform has a save of its own. */
function databaseName(): string {
  const account = accountId();
  return account ? `orv-solo-resume-${account}` : 'orv-solo-resume';
}

/** The battle on display; where it is none of this device, the one that the computer leads unseen. */
function savedBattle({ state, hosting }: BattlePage): SoloResumeRecord['record'] | null {
  const [unseen] = hosting?.running ?? [];
  return recordOf(state) ?? (unseen ? recordOf(unseen) : null);
}

function recordOf(battle: BattleState): SoloResumeRecord['record'] | null {
  // A drill that is over still answers a record, an empty one: its end would be lost with the last good save.
  if (battle.result) return null;
  const drill = battle.localSession?.checkpoint() as LocalSideCheckpoint | undefined;
  return drill ?? checkpoint(battle);
}
