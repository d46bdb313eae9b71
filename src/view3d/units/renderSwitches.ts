import { renderOptions } from '../../page/renderOptions';

/** The smoke that shells trail. */
const BLACK_SMOKE = '#25282b';

/** Whether the player wants to see parts of this batch. Only an explicit false switches something off. */
export function isWanted(key: string, color: string): boolean {
  const options = renderOptions();
  switch (key) {
    case 'tracer':
      return options.effects !== false;
    case 'flash':
    case 'muzzle':
      return options.effects !== false && options.fire !== false;
    case 'debris':
      return options.effects !== false && options.sparks !== false;
    case 'smoke':
      return (
        options.effects !== false &&
        options.smoke !== false &&
        (color !== BLACK_SMOKE || options.blackSmoke !== false)
      );
    default:
      return true;
  }
}
