import { isNativePlatform } from "../../foundation/page/phoneBridge";

// The page has scripts of its own, which watch whether this code ever runs. They share these
// marks with it.
declare global {
  var __APP_BOOT_OK__: boolean | undefined;
  var __APP_BOOTSTRAP_COMPLETE__: boolean | undefined;
  var __APP_STARTUP_ERROR__: boolean | undefined;
  /** All maps are being downloaded, which may take minutes. */
  var __APP_MAP_BOOTSTRAP_ACTIVE__: boolean | undefined;
}

export type StartupErrorCode = "bootstrap_failed" | "unhandled_rejection";

export function markBootOk(): void {
  globalThis.__APP_BOOT_OK__ = true;
}

export function isStartupErrorShown(): boolean {
  return globalThis.__APP_STARTUP_ERROR__ === true;
}

/** Whether the page has started, so that no failure is one of the start any more. */
export function isStartupOver(): boolean {
  return globalThis.__APP_BOOTSTRAP_COMPLETE__ === true || isStartupErrorShown();
}

/** What the player of the phone app reads while it starts. */
export function setStartupStatusText(text: string): void {
  const status = document.getElementById("app-startup-status");
  if (status && isNativePlatform()) status.textContent = text;
}

export function completeStartupShell(): void {
  if (isStartupErrorShown()) return;
  globalThis.__APP_BOOTSTRAP_COMPLETE__ = true;
  // A browser shows the page once its last picture is there. It can be played before.
  uncoverPage();
}

/** The page stays like this until it is reloaded. */
export function showStartupError(code: StartupErrorCode, detail?: unknown): void {
  globalThis.__APP_STARTUP_ERROR__ = true;
  console.error("[AppStartupShell]", code, detail ?? "");
  const screen = document.getElementById("app-startup-error");
  if (screen) {
    screen.dataset.errorCode = code;
    screen.hidden = false;
    screen.style.display = "flex";
  }
  if (code === "bootstrap_failed") {
    document.getElementById("app-startup-error-bootstrap-body")?.removeAttribute("hidden");
  }
  uncoverPage();
}

function uncoverPage(): void {
  const shell = document.getElementById("app-startup-shell");
  if (shell) {
    shell.hidden = true;
    shell.style.display = "none";
  }
  document.documentElement.classList.remove("preload");
  document.body.classList.remove("app-startup-active");
}
