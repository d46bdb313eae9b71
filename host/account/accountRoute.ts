/*
 * Answers all account requests through one POST route, where the `action` in the JSON body picks
 * the handler. A handler finds its account by the session, by name, by id or by a link code,
 * changes it in memory and returns what the device should see. Those that log in also change the
 * player, so that his next requests find the account by session. The tables are saved after the
 * handler and before the answer goes out.
 */
import { textOf } from '../../src/profile/platform/accountAnswer';
import { countOf, fieldsOf } from '../../src/rules/outsideRecord';
import type { KeptTables } from '../keptTables';
import type { Player } from '../players';
import { jsonOf, Refusal, type Route } from '../route';
import { type Account, accountsOf, findByName, logIn, register, rename } from './accounts';
import { inviteDevice, type LinkCodes, useCode } from './linkCodes';
import { hashPassword, isPassword } from './passwords';
import { policy } from './platformRules';
import { type Adverts, payCoins, startAdvert, watchAdvert } from './rewardAdverts';
import { applyChanges } from './uploadedChanges';

interface Request {
  tables: KeptTables;
  player: Player;
  given: Readonly<Record<string, unknown>>;
}

/**
 * May answer at once or later; `answer` awaits both.
 */
type Action = (request: Request) => object | Promise<object>;

/**
 * `player` is the account's id when `bound`, otherwise the browser's own id; `name` and `rank` are
 * then missing.
 */
interface SessionProfile {
  bound: boolean;
  player: string;
  name?: string;
  /** Of the career. */
  rank?: number;
}

/** Platform accounts: who logs in, what his devices upload, and what he buys and earns beside his battles. */
export function createAccountRoute(tables: KeptTables): Route {
  // Both maps live as long as this route and are not in the tables, so a restart ends open codes
  // and videos.
  const codes: LinkCodes = new Map();
  const adverts: Adverts = new Map();
  // A map finds only what is listed here: an `action` such as 'constructor', or one that is no
  // text, gets the 400 below.
  const actions = new Map<unknown, Action>([
    ['read', readAccount],
    ['save', saveChanges],
    ['register', registerAccount],
    ['select', selectAccount],
    ['edit', editAccount],
    ['password', changePassword],
    ['rename', renameAccount],
    ['buySlot', buyName],
    ['invite', (request) => ({ code: inviteDevice(codes, ownAccount(request).id) })],
    ['link', (request) => linkDevice(request, codes)],
    ['adStart', (request) => startAdvert(adverts, ownAccount(request))],
    [
      'adTick',
      (request) => {
        // Passed on unchecked: `watchAdvert` compares the id strictly and takes a position that is
        // no number as 0.
        const { id, position } = request.given;
        return { ad: watchAdvert(adverts, ownAccount(request), id, position) };
      },
    ],
  ]);
  return {
    methods: ['POST'],
    limit: 256 * 1024,
    // A handler that throws skips the save below, and `answerRoute` turns its refusal into a
    // status and a text.
    async answer(call) {
      const given = fieldsOf(jsonOf(call));
      const action = actions.get(given.action);
      if (!action) throw new Refusal(400, '平台不支持此操作');
      const answer = await action({ tables, player: call.player, given });
      // Devices forget what they are told is counted.
      await tables.save();
      return { json: answer };
    },
  };
}

/** How the session's account is seen by everybody who asks for the session. */
export function profileOf(tables: KeptTables, player: Player): SessionProfile {
  const account = accountOf(tables, player);
  if (!account) return { bound: false, player: player.id };
  const { id, name, data } = account;
  return { bound: true, player: id, name, rank: countOf(fieldsOf(fieldsOf(data).career).rank) };
}

/**
 * Having no account is a normal answer here, not the 403 of `ownAccount`, so a page can ask before
 * anybody logs in.
 */
function readAccount({ tables, player }: Request): object {
  const account = accountOf(tables, player);
  if (!account) return { bound: false, access: { policy } };
  return { ...describe(account), receipts: account.receipts, channels: { admob: policy.admob } };
}

function saveChanges({ tables, player, given }: Request): object {
  // The upload names its account by id, which need not be the session's current one; it must be
  // among those this browser has logged in with.
  const account = accountsOf(tables).get(textOf(given.player));
  if (!account || !player.accounts.includes(account.id)) throw new Refusal(403, '请重新登录此账号');
  // A device that chose the account without a connection says so only now.
  logIn(tables, player, account);
  // Has to run before `describe`, which then sends the data as it stands after the changes,
  // whether or not the device had reckoned the same.
  const adjusted = applyChanges(account, given.ops, given.settlements);
  return { ...describe(account), adjusted };
}

async function registerAccount({ tables, player, given }: Request): Promise<object> {
  // Hashed first because it waits. `register` then checks the name and adds the account without a
  // pause in which another request could take it.
  const password = await hashPassword(textOf(given.password));
  const account = register(tables, player, textOf(given.name), password);
  logIn(tables, player, account);
  return describe(account);
}

async function selectAccount({ tables, player, given }: Request): Promise<object> {
  const account = findByName(tables, textOf(given.name));
  // Being remembered counts only if the device asks for it with a literal `true`; the password is
  // then not hashed at all.
  const isTrusted = given.remembered === true && isRemembered(player, account);
  if (!account || !(isTrusted || (await isPassword(textOf(given.password), account.password)))) {
    throw new Refusal(403, '账号名或密码不正确');
  }
  logIn(tables, player, account);
  return describe(account);
}

/** A new name, and on wish a new password, for an account that this browser has logged in with before. */
async function editAccount({ tables, player, given }: Request): Promise<object> {
  const account = findByName(tables, textOf(given.previous));
  if (!account || !isRemembered(player, account)) throw new Refusal(403, '请先登录此账号，再修改');
  // Null keeps the old password, while an empty text removes it. Hashing comes before the rename,
  // so name and password change without a pause between them.
  const password = given.changePassword === true ? await hashPassword(textOf(given.password)) : null;
  rename(tables, account, textOf(given.name));
  // Set after `rename`, which throws on a name that is taken, so that a refused edit leaves the
  // password as it was.
  if (password !== null) account.password = password;
  logIn(tables, player, account);
  return describe(account);
}

/**
 * An empty password leaves the account without one, and `isPassword` then accepts only an empty
 * try.
 */
async function changePassword(request: Request): Promise<object> {
  const account = ownAccount(request);
  account.password = await hashPassword(textOf(request.given.password));
  return describe(account);
}

/**
 * An account may take its own name in another spelling, such as ＭＩＮＧ for ming, since `rename`
 * finds no other owner.
 */
function renameAccount(request: Request): object {
  const account = ownAccount(request);
  rename(request.tables, account, textOf(request.given.name));
  return describe(account);
}

/** The revision tells a second try from a second purchase. */
function buyName(request: Request): object {
  const account = ownAccount(request);
  const { revision, price } = request.given;
  // Two tries sent with revision 1: the first pays and raises it to 2, the second ends here. The
  // price must be the current one, so nobody pays other than he was shown.
  if (revision !== account.revision || price !== policy.slotCoins) {
    throw new Refusal(409, '平台进度已变化，请重新打开账号窗口');
  }
  // Throws when the coins don't suffice, so it must come before the name is counted.
  payCoins(account, -policy.slotCoins);
  // `register` adds this up over all accounts of the same founder.
  account.boughtNames += 1;
  return describe(account);
}

function linkDevice({ tables, player, given }: Request, codes: LinkCodes): object {
  // An unknown or expired code gives null, which finds no account. The code is used up by this
  // call even if it is refused.
  const account = accountsOf(tables).get(useCode(codes, textOf(given.code)) ?? '');
  if (!account) throw new Refusal(403, '关联码无效或已过期');
  logIn(tables, player, account);
  return describe(account);
}

/**
 * Leaves out the password trace, the founder and the counted ids. Call it after the changes:
 * `openRecord` and `payCoins` replace `data`, so an earlier answer would hold the old one.
 */
function describe({ id, name, revision, data }: Account): object {
  return { bound: true, player: id, name, revision, data, access: { policy } };
}

/**
 * Undefined for a player without an account, and for one whose account is no longer in the table.
 */
function accountOf(tables: KeptTables, { account }: Player): Account | undefined {
  return accountsOf(tables).get(account ?? '');
}

function ownAccount({ tables, player }: Request): Account {
  const account = accountOf(tables, player);
  if (!account) throw new Refusal(403, '请先登录账号');
  return account;
}

/**
 * Takes undefined so that `selectAccount` can ask before it knows whether the name was found.
 */
function isRemembered(player: Player, account: Account | undefined): boolean {
  return account !== undefined && player.accounts.includes(account.id);
}
