/*
 * Builds the markup of the trophy room's dialog from the name and inventory of a record. It
 * listens to nothing: the wall number, the list of cells and the values of the fields are filled
 * in later by `paintControls`. Each field names in `data-property` the key of `SpaceCell` that it
 * edits, and that key is all that ties it to the cell.
 */
import { action, type Markup, markup } from '../markup';
import { PORTAL, type SpaceItem, type SpaceRecord } from './spaceRules';

/** Fields of a cell, in the order in which they stand. */
export const NUMBERS = [
  ['x', '左右'],
  ['y', '高低'],
  ['width', '宽度'],
  ['height', '高度'],
] as const;
/**
 * Kept apart from `NUMBERS`, because `takeProperty` turns whatever is listed there into a number.
 * A colour has to stay text such as "#91aaa6".
 */
const COLORS = [
  ['color', '柜格'],
  ['interior', '内壁'],
] as const;

/** What stands in the dialog besides the room itself. */
export function spaceMarkup({ name, inventory }: SpaceRecord): Markup {
  return markup`
    <div class="space-stage"></div>
    <header class="space-toolbar">
      <h2><bdi>${name}</bdi> · 军功</h2>
      ${tool('previous-wall', '上一面墙', 'chevron-left')}
      <span class="wall-number"></span>
      ${tool('next-wall', '下一面墙', 'chevron-right')}
      ${tool('leave-cell', '返回柜子', 'arrow-left')}
      ${tool('close-space', '关闭军功房间', 'x')}
    </header>
    <section class="space-properties">
      <label><span>格子</span><select class="cell-list"></select></label>
      <div class="space-commands">
        ${tool('add-cell', '增加格子', 'plus')}
        ${tool('remove-cell', '移除格子', 'trash-2')}
        ${tool('enter-cell', '进入格子', 'door-open')}
        ${tool('save-space', '保存空间', 'save')}
      </div>
      ${NUMBERS.map(([field, label]) => property(label, markup`<input type="number" step="0.1" data-property="${field}">`))}
      ${COLORS.map(([field, label]) => property(label, markup`<input type="color" data-property="${field}">`))}
      ${property('物品', markup`<select data-property="item"><option value="">空格</option>${inventory.map(itemOption)}</select>`)}
      ${property('入口', markup`<select data-property="portal"><option value="">私人天地</option><option value="${PORTAL}">Kardel</option></select>`)}
      ${action({ class: 'open-portal primary', hidden: true }, 'play', 'Kardel')}
      <p class="dialog-status" role="status"></p>
    </section>`;
}

/**
 * The name becomes a class, and the controls ask for the button by that same name: rename both
 * together.
 */
function tool(name: string, title: string, image: string): Markup {
  return action({ class: `icon-button ${name}`, title, 'aria-label': title }, image);
}

function property(label: string, field: Markup): Markup {
  return markup`<label><span>${label}</span>${field}</label>`;
}

/**
 * The id is what ends up in the cell's `item`, and by it the scene finds the trophy again.
 */
function itemOption({ id, name }: SpaceItem): Markup {
  return markup`<option value="${id}">${name}</option>`;
}
