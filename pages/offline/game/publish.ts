// What hosts, tools and tests find on the page: the game's modules as globals, in the order in which they depend on
// each other. The modules themselves import each other directly; nothing in `src` reads these for its own work.
import { OrvaneRiVoSettings } from '../../../src/rules/settings/settingsModule';

const modules = {
  OrvaneRiVoSettings,
};

export type PublishedModules = typeof modules;

declare global {
  interface Window extends PublishedModules {}
}

Object.assign(window, modules);
