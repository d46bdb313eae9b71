// The thread in which the messages of one link are compressed and read.
import { type CodecScope, serveCodec } from '../../src/direct/client/codec/codecWorker';

serveCodec(globalThis as unknown as CodecScope);
