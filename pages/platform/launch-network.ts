/*
 * Calls `watchNetwork` once, as soon as the script is loaded.
 */
import { watchNetwork } from '../../src/platform/launchNetwork';

watchNetwork();
