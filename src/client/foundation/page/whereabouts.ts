/**
 * Where the player is between the home screen and a match. `showsMatch`: the page displays the
 * match. `isMatchOn`: the player belongs to a match that is running.
 */
const places = {
  home: { showsMatch: false, isMatchOn: false },
  /** The player is joining a match, or waits in its lobby. */
  joining: { showsMatch: false, isMatchOn: false },
  /** The player is rejoining a running match. */
  returning: { showsMatch: false, isMatchOn: true },
  /** The page is building the match for the first time, or the match has crashed. */
  standstill: { showsMatch: true, isMatchOn: false },
  /** The page rebuilds the match from its turns while the other players continue. */
  rebuilding: { showsMatch: true, isMatchOn: true },
  playing: { showsMatch: true, isMatchOn: true },
};
export type Place = keyof typeof places;

interface Whereabouts {
  readonly place: Place;
  /** No other player takes part, so duel challenges may interrupt the match. */
  readonly isAlone: boolean;
}

/** The style sheets use this class to hide parts of the page during a match. */
const className = "in-game";

let whereabouts: Whereabouts = { place: "home", isAlone: true };
const listeners: (() => void)[] = [];

/** Whether the page displays a match. */
export function isInGame(): boolean {
  return document.body.classList.contains(className);
}

/** Whether the player is neither in a match nor joining one. */
export function isAtHome(): boolean {
  return whereabouts.place === "home";
}

export function isMatchOn(): boolean {
  return places[whereabouts.place].isMatchOn;
}

/** Every change of the player's place must go through this function. */
export function movePlayer(place: Place, isAlone = whereabouts.isAlone): void {
  whereabouts = { place, isAlone };
  document.body.classList.toggle(className, places[place].showsMatch);
  for (const listener of listeners) listener();
}

/** Shows the page again if the match on screen can't be played, for example to show an error. */
export function hideUnplayedMatch(): void {
  const { place } = whereabouts;
  if (place !== "home" && place !== "playing") movePlayer("joining");
}

/** Calls `onChange` when the value that `read` takes from the player's whereabouts changes. */
export function onWhereaboutsChange<Value>(
  read: (whereabouts: Whereabouts) => Value,
  onChange: (value: Value) => void,
): void {
  let lastValue = read(whereabouts);
  listeners.push(() => {
    const value = read(whereabouts);
    if (value === lastValue) return;
    lastValue = value;
    onChange(value);
  });
}
