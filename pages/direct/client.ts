// Loaded by whoever brings direct play into the battle page: the app around it, or the local server.
export { install, installNative } from '../../src/direct/client/install/install';
