/*
 * Calls `openPlatform` once at load and publishes its result as a global.
 */
import { openPlatform } from '../../../src/platform/platform';

globalThis.OrvaneRiVoPlatform = openPlatform();
