import './publish';
import { deviceStorage } from '../../../src/page/deviceStorage';
import { startPage } from '../../../src/page/startPage';
import { createAccount } from '../../../src/profile/account/terminalAccount';

startPage(createAccount(deviceStorage));
