import { notifyConnectionFatal } from "./connectionOverlay";

/** The connection is lost, and nothing more is tried. */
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

/** The game that a loss without a name belongs to. */
export function setFatalConnectionGameID(gameID: string): void {
  currentGameID = gameID;
}

/** The handler of the current match replaces the one before. Answers how to take it back. */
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

/** The connection is back after all, and nobody has to leave the match. */
export function takeBackFatalReport(): void {
  const wayOut = document.querySelector("#error-modal [data-action=return-to-lobby]");
  wayOut?.closest("#error-modal")?.remove();
}
