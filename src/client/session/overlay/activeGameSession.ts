/** The functions of a running remote match that other parts of the page use. */
export interface ActiveGameSession {
  isMultiplayer(): boolean;
  onAppBackground(): void;
  onAppForeground(): void;
}

let activeSession: ActiveGameSession | null = null;

/** Only one match runs at a time. */
export function setActiveGameSession(session: ActiveGameSession | null): void {
  activeSession = session;
}

export function getActiveGameSession(): ActiveGameSession | null {
  return activeSession;
}

export function notifyAppBackground(): void {
  activeSession?.onAppBackground();
}

export function notifyAppForeground(): void {
  activeSession?.onAppForeground();
}
