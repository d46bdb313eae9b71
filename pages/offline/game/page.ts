import './publish';
import { deviceStorage } from '../../../src/page/deviceStorage';
import { createAccount } from '../../../src/profile/account/terminalAccount';
import { mountButtonDrag } from '../../../src/screens/drag/buttonDrag';
import { mountPhoneShell } from '../../../src/screens/phone/phoneShell';
import { startPage } from '../../../src/session/startPage';

mountButtonDrag();
startPage(createAccount(deviceStorage));

// A phone's controls gather those of the page, also what other scripts have added to it.
document.addEventListener('DOMContentLoaded', () => {
  const { OrvaneRiVoMobile: phone, orvaneRiVoDesign: battle } = globalThis;
  if (phone?.enabled && battle) mountPhoneShell(phone, battle);
});
