/**
 * Holds ratings and equipment names by faction and era, and looks them up with a fallback for what
 * the tables lack. The lookups go through one function that answers nothing for an unknown key;
 * callers then put in middling ratings or the unit's own label. Equipment is found by position, so
 * its lists and the list of roles must keep the same order.
 */
type ByFactionAndEra<T> = Record<string, Record<string, T>>;

/** Ratings from 0 to 100: vehicle, soldier, strategy, will, training. */
export type Ratings = [vehicle: number, soldier: number, strategy: number, will: number, training: number];

export const CAPABILITIES: ByFactionAndEra<Ratings> = {
  china: { 1970: [35, 100, 100, 100, 95], 2030: [90, 100, 100, 100, 95] },
  usa: { 1970: [60, 80, 90, 80, 85], 2030: [92, 85, 95, 70, 85] },
  soviet: { 1970: [58, 90, 80, 90, 90], 2030: [85, 80, 80, 70, 90] },
  middle_east: { 1970: [55, 70, 90, 85, 80], 2030: [70, 70, 90, 75, 80] },
  europe: { 1970: [55, 70, 70, 60, 80], 2030: [80, 70, 70, 60, 80] },
  india: { 1970: [45, 50, 30, 20, 40], 2030: [60, 55, 30, 10, 30] },
};

/**
 * Inserting or moving a role here shifts the names of all factions: 'ifv' is at 2, which gives
 * 'M113' for the usa in 1970.
 */
const EQUIPPED = ['heavy', 'tank', 'ifv', 'antitank_vehicle', 'recon_vehicle', 'artillery', 'rocket'];

/** Names in the order of `EQUIPPED`. */
export const EQUIPMENT: ByFactionAndEra<string[]> = {
  china: {
    1970: ['59式', '62式', '63式装甲车', '63式无后坐力车', '63式侦察车', '66式', '63式'],
    2030: ['99A', '15式', '04A', '红箭10', '09式侦察车', 'PLZ05', 'PHL191'],
  },
  usa: {
    1970: ['M60A1', 'M48A5', 'M113', 'M113 TOW', 'M114', 'M109', '诚实约翰'],
    2030: ['M1A2 SEP', 'M1A1', 'M2A4', 'M1134', 'M1127', 'M109A7', '海马斯'],
  },
  soviet: {
    1970: ['T-64A', 'T-62', 'BMP-1', '9P133', 'BRDM-2', '2S3', '冰雹'],
    2030: ['T-90M', 'T-80BVM', 'BMP-3', '菊花S', 'BRM-3K', '2S19M2', '龙卷风'],
  },
  europe: {
    1970: ['酋长', '豹1', '黄鼠狼1', '猎豹坦歼', 'AMX-10RC', 'M109', '拉尔斯'],
    2030: ['豹2A7', '勒克莱尔', '美洲狮', '拳师反坦克型', '美洲豹', 'PzH2000', '玛尔斯'],
  },
  middle_east: {
    1970: ['M60A1', 'T-55', 'M113', 'BRDM反坦克型', 'AML-90', 'M109', '冰雹'],
    2030: ['M1A2', '豹2A7', '拉巴丹', '沙漠反坦克车', '费雷斯', 'CAESAR', '阿斯特'],
  },
  india: {
    1970: ['胜利者', 'T-55', 'TOPAS', '吉普无后坐力车', '费雷特', 'Abbot', '冰雹'],
    2030: ['阿琼Mk1A', 'T-90S', 'BMP-2', 'NAMICA', '库尔吉', 'K9金刚', '皮纳卡'],
  },
};

export function capabilities(faction: string, era = '1970'): number[] {
  // Copied, so that a caller who changes his ratings leaves the shared table alone.
  return [...(ofFaction(CAPABILITIES, faction, era) ?? [70, 70, 70, 70, 70])];
}

export function equipmentName(
  faction: string,
  era: string,
  unit: { type: string; role?: string; label: string },
): string {
  // The role goes before the type, as vehicles differ by role only. An unlisted one gives -1,
  // where the list holds nothing, and the label steps in.
  const position = EQUIPPED.indexOf(unit.role || unit.type);
  return ofFaction(EQUIPMENT, faction, era)?.[position] || unit.label;
}

export function rocketName(faction: string, era: string): string {
  return equipmentName(faction, era, { type: 'rocket', label: '火箭炮' });
}

export function eraLabel(era: string): string {
  return era === '2030' ? '2030年代' : '1970年代';
}

/** The live entry, or nothing for a faction or an era that the table doesn't know. */
export function ofFaction<T>(table: ByFactionAndEra<T>, faction: string, era: string): T | undefined {
  // Own keys only: a name such as 'constructor' would otherwise find something inherited from the
  // object prototype.
  const eras = Object.hasOwn(table, faction) ? table[faction] : undefined;
  return eras && Object.hasOwn(eras, era) ? eras[era] : undefined;
}
