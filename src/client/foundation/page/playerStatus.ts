/**
 * The steps from the home screen to a match. `showsMatch`: the page displays the match.
 * `isMatchOn`: the player belongs to a match that is running.
 */
const statuses = {
  home: { showsMatch: false, isMatchOn: false },
  /** The player is joining a match, or waits in its lobby. */
  joining: { showsMatch: false, isMatchOn: false },
  /** The player is joining a duel, or waits for the opponent. A duel has no lobby page. */
  joiningDuel: { showsMatch: false, isMatchOn: false },
  /** The player is rejoining a running match. */
  returning: { showsMatch: false, isMatchOn: true },
  /** The page is building the match for the first time, or the match has crashed. */
  notRunning: { showsMatch: true, isMatchOn: false },
  /** The page rebuilds the match from its turns while the other players continue. */
  rebuilding: { showsMatch: true, isMatchOn: true },
  playing: { showsMatch: true, isMatchOn: true },
};
export type PlayerStatus = keyof typeof statuses;

interface StatusInfo {
  readonly status: PlayerStatus;
  /** No other player takes part, so duel challenges may interrupt the match. */
  readonly isAlone: boolean;
}

/** The style sheets use this class to hide parts of the page during a match. */
const className = "in-game";

let current: StatusInfo = { status: "home", isAlone: true };
const listeners: (() => void)[] = [];

/** Whether the page displays a match. */
export function isInGame(): boolean {
  return document.body.classList.contains(className);
}

/** Whether the player is neither in a match nor joining one. */
export function isAtHome(): boolean {
  return current.status === "home";
}

export function isJoiningDuel(): boolean {
  return current.status === "joiningDuel";
}

export function isMatchOn(): boolean {
  return statuses[current.status].isMatchOn;
}

export function setPlayerStatus(status: PlayerStatus, isAlone = current.isAlone): void {
  current = { status, isAlone };
  document.body.classList.toggle(className, statuses[status].showsMatch);
  for (const listener of listeners) listener();
}

/** Shows the page again if the match on screen can't be played, for example to show an error. */
export function hideUnplayedMatch(): void {
  const { status } = current;
  if (status !== "home" && status !== "playing") setPlayerStatus("joining");
}

/** Calls `onChange` when the value that `read` takes from the status changes. */
export function onPlayerStatusChange<Value>(
  read: (info: StatusInfo) => Value,
  onChange: (value: Value) => void,
): void {
  let lastValue = read(current);
  listeners.push(() => {
    const value = read(current);
    if (value === lastValue) return;
    lastValue = value;
    onChange(value);
  });
}
