import './publish';
import { startAccount } from '../../../src/profile/platform/pageAccount';
import { mountButtonDrag } from '../../../src/screens/drag/buttonDrag';
import { mountPhoneShell } from '../../../src/screens/phone/phoneShell';
import { startPage } from '../../../src/session/startPage';

mountButtonDrag();
startPage(startAccount());

// A phone's controls gather those of the page, also what other scripts have added to it.
document.addEventListener('DOMContentLoaded', () => {
  const { OrvaneRiVoMobile: phone, orvaneRiVoDesign: battle } = globalThis;
  if (phone?.enabled && battle) mountPhoneShell(phone, battle);
});
