import { byteLength } from '../wire/wireText';
import { limits } from './graphFormat';
import { decode } from './graphReader';
import { encode } from './graphWriter';

/** Any graph of plain data as one text, and back. */
export const OrvaneRiVoStateGraph = Object.freeze({ encode, decode, limits, byteLength });
