/*
 * Lists the panel's sections in the order in which they are drawn, each with a key, a title and a
 * function that builds its buttons. Nothing is read from the choices when the list is made; the
 * builders run each time `rows` is called, so every drawing gets the current state.
 */
import {
  cleaningControls,
  collisionControls,
  reservedControls,
  tacticsControls,
  visionControls,
} from './battleSections';
import { promptControls, telemetryControls } from './pageSwitches';
import type { PanelChoices, PanelControl } from './panelControls';
import {
  effectControls,
  fogControls,
  modelControls,
  renderRows,
  shadowControls,
  threeControls,
} from './pictureSections';
import { soundControls } from './soundSection';

export interface PanelSection {
  /**
   * Goes into the drawn section's data attribute, and the tests find sections by it.
   */
  key: string;
  title: string;
  /** Buttons that stand together share a row. */
  rows(choices: PanelChoices): PanelControl[][];
}

/** The panel from top to bottom. */
export const SECTIONS: readonly PanelSection[] = [
  { key: 'three', title: '3D视图', rows: inOneRow(threeControls) },
  { key: 'render', title: '渲染', rows: renderRows },
  { key: 'detail', title: '模型风格', rows: inOneRow(modelControls) },
  { key: 'interface', title: '界面', rows: inOneRow(promptControls) },
  { key: 'shadows', title: '阴影', rows: inOneRow(shadowControls) },
  { key: 'effects', title: '特效', rows: inOneRow(effectControls) },
  { key: 'sounds', title: '声音', rows: inOneRow(soundControls) },
  { key: 'collision', title: '碰撞计算', rows: inOneRow(collisionControls) },
  { key: 'tactics', title: '战术', rows: inOneRow(tacticsControls) },
  { key: 'reserved', title: '手机保留', rows: inOneRow(reservedControls) },
  { key: 'vision', title: '视野', rows: inOneRow(visionControls) },
  { key: 'fog', title: '迷雾颜色', rows: inOneRow(fogControls) },
  { key: 'clean', title: '清理材料', rows: inOneRow(cleaningControls) },
  { key: 'tests', title: '测试', rows: inOneRow(telemetryControls) },
];

/**
 * Turns a flat list into a single row. A builder without buttons gives one empty row, and the
 * drawing then leaves out the whole section.
 */
function inOneRow(controls: (choices: PanelChoices) => PanelControl[]): PanelSection['rows'] {
  return (choices) => [controls(choices)];
}
