/** Every formation shape with the text that its command button shows. */
export const descriptions = {
  保持: '保留当前各单位相对占位，整体移动和转向',
  运动: '固定椭圆防区内轮流换位，装甲朝敌，步兵利用掩护',
  列队: '纵向单列行军，留出车辆与步兵安全间距',
  尖刺: '装甲尖端前出，两翼斜向展开',
  强盾: '两排装甲构成盾面，步兵在外围与侧后警戒',
  联排: '沿用同年代联防分段排列',
  分散: '错落支撑点，装甲面敌，步兵分组，后方预备',
  并行: '错位双层防线，前沿警戒，后排支援，两翼交叉覆盖',
  单列: '窄正面纵深阵地，前中后三个节点，逐层接替',
  口袋: '两翼前伸，中央留空，弧形侧向覆盖，后方预备',
  联防: '仅当前年代兵团纵向分段，装甲在前、步兵在后，约20%战车支援同年代相邻防段；不改变另一年代部署',
  聚集: '车步协同紧凑集合，车辆与随行士兵保留碰撞间距',
  避战: '两路紧凑纵队，全兵团共享敌情并持续绕开敌人视野',
} as const;

/** The tactical role of each band, from the armour in front to the reserve at the back. */
export const BAND_ROLES = ['armor_screen', 'forward_guard', 'flank_support', 'reserve'] as const;

export type Band = 0 | 1 | 2 | 3;

export interface FormationArea {
  /** Half the depth, along the facing. */
  rx: number;
  /** Half the width, across the facing. */
  ry: number;
  /** How much larger than a formation of up to sixty members. */
  scale: number;
}

export function dimensions(shape: string, total: number): FormationArea {
  const scale = Math.sqrt(Math.max(60, total) / 60);
  return shape === '单列'
    ? { rx: 205 * scale, ry: 100 * scale, scale }
    : { rx: 175 * scale, ry: 225 * scale, scale };
}

/** Where a unit role fights: 0 armour, 1 forward guard, 2 flanks, 3 reserve. */
export function band(role: string | undefined): Band {
  switch (role) {
    case 'heavy':
      return 0;
    case 'rifle':
    case 'tank':
      return 1;
    case 'field_engineer':
    case 'recon_vehicle':
    case 'ifv':
      return 3;
    default:
      return 2;
  }
}
