/*
 * Sorts uncaught errors into extension noise, which is dropped, and real failures, which are
 * logged and shown as startup errors while the start is still running.
 */
import { isStartupOver, type StartupErrorCode, showStartupError } from "./startupShell";

const extensionSigns = [
  "chrome-extension://",
  "moz-extension://",
  "metamask",
  "inpage.js",
  "contentscript.js",
];

/** Whether the error comes from a browser extension, and not from the game. */
export function isExtensionNoise(error: unknown, fileName = ""): boolean {
  // The text is in lower case, so new signs must be too.
  const text = `${fileName}\n${errorToText(error)}`.toLowerCase();
  return extensionSigns.some((sign) => text.includes(sign));
}

function errorToText(value: unknown): string {
  if (value instanceof Error) return `${value.name} ${value.message} ${value.stack ?? ""}`;
  if (typeof value === "string") return value;
  try {
    // Gives undefined for values such as functions, and throws for circular objects, which then
    // fall back to String.
    return JSON.stringify(value) ?? "";
  } catch {
    return String(value);
  }
}

/** Logs uncaught errors. Before the page has started, they also end the start. */
export function installErrorHandlers(): void {
  window.addEventListener("error", ({ error, message, filename }) => {
    // The error can be null, for example for scripts from another origin, and then only the
    // message is left.
    const failure = error ?? message;
    if (isExtensionNoise(failure, filename)) return;
    console.error("Unhandled window error:", failure);
    reportBootFailure("bootstrap_failed", failure);
  });
  window.addEventListener("unhandledrejection", ({ reason }) => {
    if (isExtensionNoise(reason)) return;
    console.error("Unhandled promise rejection:", reason);
    reportBootFailure("unhandled_rejection", reason);
  });
}

export function reportBootFailure(code: StartupErrorCode, detail: unknown): void {
  if (!isStartupOver()) showStartupError(code, detail);
}
