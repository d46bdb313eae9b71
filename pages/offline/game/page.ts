import './publish';
import { deviceStorage } from '../../../src/page/deviceStorage';
import { createAccount } from '../../../src/profile/account/terminalAccount';
import { startPage } from '../../../src/session/startPage';

startPage(createAccount(deviceStorage));
