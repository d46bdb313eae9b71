// The thread in which the host of a direct battle runs it for everybody.
import { serveAuthority, type WorkerScope } from '../../src/direct/authority/authorityWorker';
import type { DirectRules } from '../../src/direct/directRules';

/** Written in when the package is built. */
declare const __ORV_DIRECT_RULES__: DirectRules;

serveAuthority(globalThis as unknown as WorkerScope, __ORV_DIRECT_RULES__);
