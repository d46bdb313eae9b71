/*
 * Shows a player's space to whoever asks and lets its owner replace the layout. GET and PUT share
 * one path: the space is loaded or made up, changed if asked, and returned as a record. The
 * revision guards against overwriting a layout that was changed elsewhere.
 */
import {
  cleanLayout,
  ITEMS,
  newCell,
  type SpaceLayout,
  type SpaceRecord,
} from '../../src/lobby/space/spaceRules';
import { fieldsOf } from '../../src/rules/outsideRecord';
import type { KeptTables } from '../keptTables';
import { jsonOf, Refusal, type Route } from '../route';
import type { Lobby } from './lobby';

interface StoredSpace {
  id: string;
  revision: number;
  layout: SpaceLayout;
}

export const SPACES = '/api/lobby/spaces/';
const WALLS = 3;

/** The players' own rooms: everybody may look at them, and only the owner changes his. */
export function createSpacesRoute(tables: KeptTables, { hall }: Lobby): Route {
  const spaces = tables.table<StoredSpace>('spaces');
  return {
    methods: ['GET', 'PUT'],
    limit: 64 * 1024,
    async answer(call) {
      const visitor = hall.welcome(call.player.id);
      const id = call.address.slice(SPACES.length);
      const owner = hall.residents.get(id);
      if (!owner) throw new Refusal(404, '找不到这位玩家');
      // A made-up space is stored only by a PUT. The first PUT must therefore name revision 1, and
      // it leaves revision 2.
      const space = spaces.get(id) ?? { id, revision: 1, layout: firstLayout() };
      if (call.method === 'PUT') {
        const { revision, layout } = fieldsOf(jsonOf(call));
        if (owner !== visitor) throw new Refusal(403, '只有主人可以布置');
        if (revision !== space.revision) throw new Refusal(409, '布置已在别处更改，请重新打开');
        // The number of walls is fixed here, whatever the page sent.
        space.layout = { ...cleanLayout(layout), walls: WALLS };
        space.revision += 1;
        spaces.set(id, space);
        // The reply waits for the save, so a failed save is not answered with the new record.
        await tables.save();
      }
      const record: SpaceRecord = {
        name: owner.name,
        layout: space.layout,
        inventory: [...ITEMS],
        editable: owner === visitor,
        revision: space.revision,
      };
      return { json: record };
    },
  };
}

/** Something to look at from the first visit on. */
function firstLayout(): SpaceLayout {
  const cells = ITEMS.slice(0, 2).map(({ id }, index) => ({
    ...newCell(`first-${index}`, 0, 5 + index),
    item: id,
  }));
  return { walls: WALLS, cells };
}
