// Puts the styles of the battle page into words that browsers of former years know, so that nobody has to keep a
// second set of them. The page comes out plainer, not the same.
import postcss from 'postcss';

/** Known to the oldest browsers only with a prefix. */
const PREFIXED = ['animation', 'filter', 'transform', 'user-select'];

const GAP = /^(row-|column-)?gap$/;

export function oldStyles(css) {
  const sheet = postcss.parse(css);
  const variables = new Map();
  /** By selector, the rule that says how its elements arrange their children. */
  const containers = new Map();
  sheet.walkDecls(({ prop, value, parent }) => {
    if (prop.startsWith('--') && !variables.has(prop)) variables.set(prop, value);
    if (prop === 'display') for (const selector of parent.selectors) containers.set(selector, parent);
  });

  const rules = [];
  sheet.walkRules((rule) => void rules.push(rule));
  for (const rule of rules) {
    const container = styleOf(rule, 'display') ? rule : containerOf(rule, containers);
    const display = container && styleOf(container, 'display');
    if (display?.endsWith('flex')) replaceFlexGap(rule, container);
    if (display?.endsWith('grid')) replaceGrid(rule, container);
    if (styleOf(rule, 'grid-column')?.startsWith('1 / ')) rule.after(withoutGrid([wholeRow(rule)]));
  }
  sheet.walkDecls((declaration) => addOldForms(declaration, variables));
  sheet.walkAtRules('keyframes', (frames) => void frames.cloneBefore({ name: '-webkit-keyframes' }));
  return sheet.toString();
}

/** What arranges the children of the same elements, or at least of all that have their name, as of every button. */
function containerOf({ selectors: [selector] }, containers) {
  const [, name] = /([a-z]*)[^ ]*$/.exec(selector);
  return containers.get(selector) ?? containers.get(name);
}

function styleOf(rule, property) {
  return rule.nodes.findLast(({ prop }) => prop === property)?.value;
}

/** Distances between the children of a flexible box were margins once. */
function replaceFlexGap(rule, container) {
  const either = (property) => styleOf(rule, property) ?? styleOf(container, property);
  const isTurned = either('flex-direction') !== styleOf(container, 'flex-direction');
  const gap = gapOf(rule) ?? (isTurned ? gapOf(container) : null);
  if (!gap) return;
  if (either('flex-wrap') === 'wrap') {
    rule.after(childRule(rule, '*', { margin: `0 ${gap.column} ${gap.row} 0` }));
  } else if (either('flex-direction') === 'column') {
    rule.after(childRule(rule, '* + *', { 'margin-top': gap.row, ...(isTurned && { 'margin-left': '0' }) }));
  } else {
    rule.after(
      childRule(rule, '* + *', { 'margin-left': gap.column, ...(isTurned && { 'margin-top': '0' }) }),
    );
  }
  for (const node of rule.nodes.filter(({ prop }) => GAP.test(prop))) node.remove();
}

/** Without a grid, its children stand in a flexible box and are as wide as their columns. */
function replaceGrid(rule, container) {
  const template = styleOf(rule, 'grid-template-columns') ?? styleOf(rule, 'grid-template')?.split('/')[1];
  const display = rule.nodes.findLast(({ prop }) => prop === 'display');
  display?.cloneBefore({ value: 'flex' });
  // An arrangement of named places has styles of its own for this.
  if ((display || template) && !styleOf(container, 'grid-template-areas')) {
    display?.cloneBefore({ prop: 'flex-wrap', value: 'wrap' });
    const gap = gapOf(rule) ?? gapOf(container) ?? { row: '0px', column: '0px' };
    rule.after(withoutGrid(columnRules(rule, columnsOf(template), gap)));
  }
  for (const node of rule.nodes.filter(({ prop }) => GAP.test(prop))) node.prop = `grid-${node.prop}`;
}

function columnRules(rule, columns, { row, column }) {
  if (columns.length < 2) return [childRule(rule, '*', { width: '100%', margin: `0 0 ${row}` })];
  const shares = columns.reduce((sum, { share = 0 }) => sum + share, 0);
  const rest = ['100%', ...columns.flatMap(({ size }) => (size ? [size, column] : []))].join(' - ');
  return columns.map(({ share, size }, i) => {
    // Rounded up, a row would not fit.
    const shared = share && `calc((${rest}) * ${share / shares} - ${column} - 0.1px)`;
    const style = { width: size ?? shared ?? 'auto', margin: `0 ${column} ${row} 0` };
    return childRule(rule, `:nth-child(${columns.length}n + ${i + 1})`, style);
  });
}

/** Of each column its size, or its share of what the others leave; neither where its content decides. */
function columnsOf(template = '') {
  const spelledOut = template.replace(/repeat\((\d+), ((?:[^()]|\([^()]*\))+)\)/g, (_, times, column) =>
    Array(Number(times)).fill(column).join(' '),
  );
  return (spelledOut.match(/[\w-]+\([^()]*\)|[^\s()]+/g) ?? []).map((column) => {
    const share = /([\d.]+)fr/.exec(column)?.[1];
    if (share) return { share: Number(share) };
    return /^([\d.]+(px|em)$|var)/.test(column) ? { size: column } : {};
  });
}

function gapOf(rule) {
  const [both, column = both] = styleOf(rule, 'gap')?.split(' ') ?? [];
  const sizes = { row: styleOf(rule, 'row-gap') ?? both, column: styleOf(rule, 'column-gap') ?? column };
  return sizes.row || sizes.column ? { row: withUnit(sizes.row), column: withUnit(sizes.column) } : null;
}

/** Sums refuse a bare 0. */
function withUnit(size = '0') {
  return size === '0' ? '0px' : size;
}

function withoutGrid(nodes) {
  return postcss.atRule({ name: 'supports', params: 'not (display: grid)', nodes });
}

function wholeRow({ selectors }) {
  return postcss.rule({
    selectors,
    nodes: [postcss.decl({ prop: 'width', value: '100%', important: true })],
  });
}

function childRule({ selectors }, child, style) {
  const nodes = Object.entries(style).map(([prop, value]) => postcss.decl({ prop, value }));
  return postcss.rule({ selectors: selectors.map((selector) => `${selector} > ${child}`), nodes });
}

/** Browsers skip what they don't know, so the old form comes first. */
function addOldForms(declaration, variables) {
  const { prop, value } = declaration;
  if (prop.startsWith('--')) return;
  const plain = spellOut(value, variables).replace(/clamp\([^,()]+, ([^,()]+), [^,()]+\)/g, '$1');
  if (plain !== value && !plain.includes('var(')) declaration.cloneBefore({ value: plain });
  if (PREFIXED.includes(prop)) declaration.cloneBefore({ prop: `-webkit-${prop}`, value: plain });
  // What pushes the rest aside weighs more than a distance.
  if (/^margin-(left|top)$/.test(prop) && value === 'auto') declaration.important = true;
  if (prop === 'overflow') {
    const [x, y = x] = value.split(' ');
    declaration.replaceWith({ prop: 'overflow-x', value: x }, { prop: 'overflow-y', value: y });
  }
}

/** Variables have here the value that they begin with. */
function spellOut(value, variables) {
  const plain = value.replace(/var\((--[\w-]+)(?:, ([^()]*))?\)/g, (use, name, other) => {
    return variables.get(name) ?? other ?? use;
  });
  return plain === value ? value : spellOut(plain, variables);
}
