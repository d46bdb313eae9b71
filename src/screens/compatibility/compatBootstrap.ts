/*
 * Runs the compatibility steps in a fixed order: it first asks whether another page should serve,
 * then patches canvas colours, publishes the canvas helpers on the window, mends the page's
 * operations and writes the supplement scripts last.
 */
import { canvasColor, roundRect } from '../../page/canvasTools';
import { mendCanvasColors } from './canvasColors';
import { mendDialogs } from './dialogFallback';
import { mendEventConstructors } from './eventConstructors';
import { legacyAddress } from './legacyRouting';
import { addPageOperations } from './pageOperations';
import { writeSupplements } from './supplements';

const canvas = { color: canvasColor, roundRect };

declare global {
  var OrvaneRiVoCanvas: typeof canvas;
}

/** Makes the game possible in this engine, or leads to the page that is. */
export function startCompatibly(): void {
  const elsewhere = legacyAddress(location, navigator.userAgent);
  if (elsewhere) {
    location.replace(elsewhere);
    // Navigation doesn't stop the running script, so without this return the mending would go on.
    return;
  }
  mendCanvasColors();
  window.OrvaneRiVoCanvas = canvas;
  if (window.Element && window.Document) {
    addPageOperations();
    mendEventConstructors();
    mendDialogs();
  }
  writeSupplements();
}
