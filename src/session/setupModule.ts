/*
 * Joins the deployment dialog to the services of this page. The mount function hands the caller's
 * options on unchanged and adds the account, the storage and the drawing helpers as a second
 * argument, and the exported object bundles it with functions that are passed through from the
 * screens.
 */
import { deviceStorage } from '../page/deviceStorage';
import { flag } from '../page/factionFlag';
import type { SetupHandle, SetupMountOptions } from '../page/handles/panelHandles';
import { iconify } from '../page/icons';
import { drawPaint } from '../profile/editor/paintRaster';
import { mountPersonalEditor } from '../profile/editor/personalEditor';
import { getAccount } from '../profile/platform/pageAccount';
import { cleanIcon } from '../rules/loadout/cleanLoadout';
import { mountDeployment } from '../screens/deployment/deploymentDialog';
import { limit } from '../screens/deployment/playerNameField';
import { canJoin, sortRooms } from '../screens/deployment/roomMatching';
import { radar } from '../screens/factions/capabilityRadar';

/** The deployment dialog with the account, the loadout rules and the editor that it needs. */
export function mount(options: SetupMountOptions): SetupHandle {
  return mountDeployment(options, {
    account: getAccount(),
    storage: deviceStorage,
    iconify,
    cleanIcon,
    // The editor works on the same model as the dialog's options, and reports through the callback
    // that the dialog gives it.
    mountEditor: (changed) => mountPersonalEditor({ model: options.model, changed }),
    drawPaint,
  });
}

export const OrvaneRiVoSetup = { mount, limit, sortRooms, canJoin, flag, radar };
