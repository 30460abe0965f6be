import { isStartupOver, type StartupErrorCode, showStartupError } from "./startupShell";

const extensionMarks = [
  "chrome-extension://",
  "moz-extension://",
  "metamask",
  "inpage.js",
  "contentscript.js",
];

/** Extensions of the browser fail on our page, but that is no failure of ours. */
export function isExtensionNoise(error: unknown, fileName = ""): boolean {
  const text = `${fileName}\n${errorToText(error)}`.toLowerCase();
  return extensionMarks.some((mark) => text.includes(mark));
}

function errorToText(value: unknown): string {
  if (value instanceof Error) return `${value.name} ${value.message} ${value.stack ?? ""}`;
  if (typeof value === "string") return value;
  try {
    return JSON.stringify(value) ?? "";
  } catch {
    return String(value);
  }
}

/** Logs what nobody caught. Until the page has started, that is the end of the start. */
export function installErrorHandlers(): void {
  window.addEventListener("error", ({ error, message, filename }) => {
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
