// No page loads this script. Hosts that move a running battle to another machine do.
import { OrvaneRiVoStateFields } from '../../../src/network/transfer/stateFields';
import { OrvaneRiVoStateGraph } from '../../../src/network/transfer/stateGraph';
import { OrvaneRiVoStateTransfer } from '../../../src/network/transfer/stateTransfer';

Object.assign(globalThis, { OrvaneRiVoStateFields, OrvaneRiVoStateGraph, OrvaneRiVoStateTransfer });
