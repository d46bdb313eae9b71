// The clean screen has two owners: the player's own switch, and the commands that ask for a point of the map. The
// body's class is the truth for both, and each change of it is told to everybody by an event of the window.
const EVENT = 'orv-clean-screen';

/** Whether the player has cleared the screen of all controls, or a command has for the choice of its point. */
export function isScreenClean(): boolean {
  return document.body.classList.contains('clean-screen');
}

export function setScreenClean(clean: boolean): void {
  document.body.classList.toggle('clean-screen', clean);
  window.dispatchEvent(new CustomEvent(EVENT, { detail: clean }));
}

/** For as long as the page lasts. */
export function onCleanScreen(follow: (clean: boolean) => void): void {
  window.addEventListener(EVENT, (event) => follow((event as CustomEvent<boolean>).detail === true));
}
