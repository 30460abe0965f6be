/**
 * The way of a player from the home screen into a match, and back: whether the page shows a match
 * there, and whether one goes on that the player belongs to.
 */
const places = {
  home: { showsMatch: false, isMatchOn: false },
  /** On the way into a match, or waiting in its lobby. */
  joining: { showsMatch: false, isMatchOn: false },
  /** On the way back into a match. */
  returning: { showsMatch: false, isMatchOn: true },
  /** Before a match that is being built, or has crashed. */
  standstill: { showsMatch: true, isMatchOn: false },
  /** Before a match that is built anew from its turns, while the others play on. */
  rebuilding: { showsMatch: true, isMatchOn: true },
  playing: { showsMatch: true, isMatchOn: true },
};
export type Place = keyof typeof places;

interface Whereabouts {
  readonly place: Place;
  /** Nobody else takes part, so that the player can be called away. */
  readonly isAlone: boolean;
}

/** By this name the styles hide what a match has no room for. */
const className = "in-game";

let whereabouts: Whereabouts = { place: "home", isAlone: true };
const followers: (() => void)[] = [];

/** Whether the page shows a match, and everything else is only waiting for its end. */
export function isInGame(): boolean {
  return document.body.classList.contains(className);
}

/** Whether the player is in no match, and on the way into none. */
export function isAtHome(): boolean {
  return whereabouts.place === "home";
}

export function isMatchOn(): boolean {
  return places[whereabouts.place].isMatchOn;
}

/** The only way in which the player gets from one place to another. */
export function movePlayer(place: Place, isAlone = whereabouts.isAlone): void {
  whereabouts = { place, isAlone };
  document.body.classList.toggle(className, places[place].showsMatch);
  for (const follow of followers) follow();
}

/** For a player who cannot get into the match yet, or not at all, and has to see the page. */
export function hideUnplayedMatch(): void {
  const { place } = whereabouts;
  if (place !== "home" && place !== "playing") movePlayer("joining");
}

/** Tells of a fact whenever it changes with the player's place. */
export function followPlayer<Fact>(
  read: (now: Whereabouts) => Fact,
  react: (fact: Fact) => void,
): void {
  let known = read(whereabouts);
  followers.push(() => {
    const fact = read(whereabouts);
    if (fact === known) return;
    known = fact;
    react(fact);
  });
}
