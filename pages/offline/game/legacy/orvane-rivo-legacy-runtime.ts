/*
 * Runs `startLegacyPage` once, as a side effect of loading this script.
 */
import { startLegacyPage } from '../../../../src/screens/compatibility/legacyRuntime';

startLegacyPage();
