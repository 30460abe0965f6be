/** By this name the styles hide what a match has no room for. */
const className = "in-game";

/** Whether the page shows a match, and everything else is only waiting for its end. */
export function isInGame(): boolean {
  return document.body.classList.contains(className);
}

export function setInGame(isOn: boolean): void {
  document.body.classList.toggle(className, isOn);
}
