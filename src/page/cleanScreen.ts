/** Whether the player has cleared the screen of all controls, or a command has for the choice of its point. */
export function isScreenClean(): boolean {
  return document.body.classList.contains('clean-screen');
}
