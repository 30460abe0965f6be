/*
 * Answers questions about the page's settings, which live in the global `__RUNTIME_AUTH_CONFIG__`.
 * The functions read that global on every call and keep no copy, so merged capabilities take
 * effect at the next question. Absent or unexpected values become null or false instead of errors.
 */
import type { ParityCapability, RuntimeAuthConfig } from "../../../protocol/site/runtimeAuthConfig";
import type { DeploymentSlot } from "../../../protocol/site/serverEnv";
import { isNativePlatform } from "./phoneBridge";

declare global {
  var __RUNTIME_AUTH_CONFIG__: RuntimeAuthConfig | undefined;
  /** The commit of this build. */
  var GIT_COMMIT: string | undefined;
  var INSTANCE_ID: string | undefined;
}

export function getRuntimeAuthConfig(): RuntimeAuthConfig | null {
  const config = globalThis.__RUNTIME_AUTH_CONFIG__;
  // A config without a text `apiBase` counts as no config at all for the functions that read it
  // through here.
  return typeof config?.apiBase === "string" ? config : null;
}

/** Whether the page runs in the phone app. */
export function isAppMode(): boolean {
  return getRuntimeAuthConfig()?.appMode === true || isNativePlatform();
}

export function toDeploymentSlot(value: unknown): DeploymentSlot | null {
  return value === "blue" || value === "green" ? value : null;
}

export function runtimeDeploymentSlot(): DeploymentSlot | null {
  return toDeploymentSlot(getRuntimeAuthConfig()?.deploymentSlot);
}

export function runtimeActiveDeploymentSlot(): DeploymentSlot | null {
  return toDeploymentSlot(getRuntimeAuthConfig()?.activeDeploymentSlot);
}

/** The server's values replace those that were written into the page. */
export function mergeParityCapabilities(capabilities: Record<string, boolean> | undefined): void {
  const config = globalThis.__RUNTIME_AUTH_CONFIG__;
  if (!config || !capabilities) return;
  // Puts a new object in place, so a config fetched earlier keeps its old values. Capabilities
  // that the server doesn't mention stay as they were.
  globalThis.__RUNTIME_AUTH_CONFIG__ = {
    ...config,
    parityCapabilities: { ...config.parityCapabilities, ...capabilities },
  };
}

export function hasParityCapability(name: ParityCapability): boolean {
  return getRuntimeAuthConfig()?.parityCapabilities?.[name] === true;
}

export function isSelfHostMode(): boolean {
  return getRuntimeAuthConfig()?.authMode === "self-host";
}

/**
 * A missing capability matters only in self-host mode. With no config at all this returns false,
 * so `isCheckoutAvailable` returns true.
 */
export function isSelfHostFeatureOff(name: ParityCapability): boolean {
  return isSelfHostMode() && !hasParityCapability(name);
}

export function isCheckoutAvailable(): boolean {
  return !isSelfHostFeatureOff("checkout");
}
