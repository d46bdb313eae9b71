// The first script of both battle pages. Engines of any age read it, so it and all that it imports keep to the
// functions of the oldest: `forEach` and `filter`, but no `Object.assign`.
import { startCompatibly } from '../../../src/screens/compatibility/compatBootstrap';

startCompatibly();
