/** The card that the player sees from the join to the first picture of the map. */
interface GameStartingCard extends Element {
  /** Absent as long as the code of the card is on its way. */
  show?(): void;
  hide?(): void;
}

export function showGameStartingModal(): void {
  findCard()?.show?.();
}

export function hideGameStartingModal(): void {
  findCard()?.hide?.();
}

function findCard(): GameStartingCard | null {
  return document.querySelector<GameStartingCard>("game-starting-modal");
}
