import { notifyConnectionFatal } from "./connectionOverlay";

/** The connection is lost, and the client has stopped reconnecting. */
export interface FatalConnection {
  gameID?: string;
  reason: string;
}

declare global {
  interface WindowEventMap {
    "game-connection-fatal": CustomEvent<FatalConnection>;
  }
}

type FatalHandler = (failure: FatalConnection) => void;

let fatalHandler: FatalHandler | null = null;
let currentGameID: string | undefined;

/** The game to report if the event has no `gameID`. */
export function setFatalConnectionGameID(gameID: string): void {
  currentGameID = gameID;
}

/** Replaces the handler of the last match. Returns a function that removes the new handler. */
export function onGameConnectionFatal(handler: FatalHandler): () => void {
  window.addEventListener("game-connection-fatal", reactToFatalConnection);
  fatalHandler = handler;
  return () => {
    if (fatalHandler === handler) fatalHandler = null;
  };
}

function reactToFatalConnection({ detail }: CustomEvent<FatalConnection>): void {
  notifyConnectionFatal();
  fatalHandler?.({ gameID: detail.gameID ?? currentGameID, reason: detail.reason });
}

/** Called when the connection is restored, so that the player can stay in the match. */
export function closeFatalErrorModal(): void {
  const returnButton = document.querySelector("#error-modal [data-action=return-to-lobby]");
  returnButton?.closest("#error-modal")?.remove();
}
