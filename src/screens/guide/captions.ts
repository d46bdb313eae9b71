/** What the guide says about the controls of the battle page, in two lines, in the order in which they get a place. */
export const CAPTIONS: readonly (readonly [control: string, name: string, use: string])[] = [
  ['#mobileNav', '导航', '展开菜单'],
  ['#mobileTactics', '战术', '选择命令'],
  ['#mapModeToggle', '地图', '切换视角'],
  ['#soundToggle', '游戏内', '音量'],
  ['#teamVoiceButton', '语音', '开关'],
  ['[data-mobile-action="火炮齐射"]', '火炮', '点地图'],
  ['[data-mobile-action="火箭炮"]', '火箭炮', '点地图'],
  ['[data-mobile-action="侦察"]', '侦察兵', '点地图'],
  ['#worldBadges .world-badge', '兵团', '点编号'],
  ['.rotation-upper', '旋转', '滑动拖放'],
  ['.rotation-lower', '旋转', '滑动拖放'],
  ['#performanceToggle', '性能', '调整画面'],
  ['#cleanScreen', '清屏', '再点恢复'],
  ['#screenFullscreen', '全屏', '切换显示'],
  ['#mobileFormationCounts', '重组', '拆分合并'],
  ['#countButtons', '重组', '拆分合并'],
  ['[data-action="fire"]', '支援', '点地图'],
  ['#pauseButton', '单机', '暂停继续'],
];

export const GOALS = [
  '占领兵营60秒或全歼敌军',
  '守住三个研究所360秒',
  '点屏幕呼出作战单位',
  '点地图圆形数字调动部队',
];

export const HINT = '手指、中键操作游戏';
