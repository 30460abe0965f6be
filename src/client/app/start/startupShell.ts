import { isNativePlatform } from "../../foundation/page/phoneBridge";

// The scripts in `index.html` share these flags, to check whether this code runs at all.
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

/** Whether the page has started, or has failed to. Later errors do not concern the start. */
export function isStartupOver(): boolean {
  return globalThis.__APP_BOOTSTRAP_COMPLETE__ === true || isStartupErrorShown();
}

/** Only the phone app shows this text, while it starts. */
export function setStartupStatusText(text: string): void {
  const status = document.getElementById("app-startup-status");
  if (status && isNativePlatform()) status.textContent = text;
}

export function completeStartupShell(): void {
  if (isStartupErrorShown()) return;
  globalThis.__APP_BOOTSTRAP_COMPLETE__ = true;
  // Without this, `index.html` would show the page only after all pictures have loaded.
  uncoverPage();
}

/** The error stays on screen until the player reloads the page. */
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
