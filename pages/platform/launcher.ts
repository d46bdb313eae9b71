import { deviceStorage } from '../../src/page/deviceStorage';
import { element } from '../../src/page/pageElements';
import { mountAccountChooser } from '../../src/platform/launcher/accountChooser';
import { fitHeading } from '../../src/platform/launcher/fitHeading';
import { runTask, showOutcome } from '../../src/platform/launcher/startGame';
import { hasLeftAccount } from '../../src/profile/platform/journalStore';

declare global {
  /** How the host tells what came of a start or an update. */
  var orvPlatformStatus: ((text: string, failed: boolean) => void) | undefined;
}

const heading = element('series');
fitHeading(heading);
addEventListener('resize', () => fitHeading(heading));
globalThis.orvPlatformStatus = showOutcome;

// A folder knows no accounts, and has nobody who could update it.
const isFolder = location.protocol === 'file:' && !globalThis.OrvaneAndroid;
const accounts = isFolder ? null : mountAccountChooser(hasLeftAccount(deviceStorage));
element('update').hidden = isFolder;
element('start').addEventListener('click', () => void runTask('start', accounts?.chosen()));
element('update').addEventListener('click', () => void runTask('update'));
