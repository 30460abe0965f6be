/** What the shell of the phone app puts on the page as `phoneBridge`. */
export interface PhoneBridge {
  /** "android" or "ios"; anything else is the packaged page in a browser. */
  platform: string;
  /** By the name under which the shell registers them. An old shell may lack some. */
  plugins: Partial<PhonePlugins>;
}

/** Every room of the client that needs a plugin adds it here. */
export interface PhonePlugins {
  Http: NativeHttp;
  /** Plain values of the app. */
  Preferences: PhoneStore;
  /** Encrypted, and readable by the app alone. */
  Credentials: PhoneStore;
  Network: PhoneNetwork;
  App: PhoneApp;
  /** A browser inside the app. */
  Browser: { open(options: { url: string }): Promise<void> };
  VoicePermissions: VoicePermissions;
  /** The shops that Android apps are sold in, for what is sold inside of one. */
  BazaarPurchase: PhoneShop;
  MyketPurchase: PhoneShop;
}

export interface PhoneShop {
  /** Opens the window of the shop. A failure may have a `code`, such as "canceled". */
  purchaseProduct(options: { productId: string }): Promise<ShopPurchase>;
  /** Until then, the shop does not sell the product again. */
  consumePurchase(options: { purchaseToken: string }): Promise<unknown>;
  /** What was paid and not consumed. */
  getPurchasedProducts(): Promise<{ purchases?: ShopPurchase[] }>;
}

export interface ShopPurchase {
  purchaseToken: string;
  productId: string;
}

export interface VoicePermissions {
  /** Asks the player where the phone wants it. */
  requestMicrophone(): Promise<{ granted: boolean }>;
  /** Asks nobody. */
  checkMicrophone(): Promise<{ granted: boolean }>;
}

export interface PhoneApp {
  addListener<Name extends keyof PhoneAppEvents>(
    event: Name,
    listener: (event: PhoneAppEvents[Name]) => void,
  ): void;
  exitApp(): void;
}

export interface PhoneAppEvents {
  /** Whether the page itself has somewhere to go back to. */
  backButton: { canGoBack: boolean };
  /** A link to the game was opened on the phone. */
  appUrlOpen: { url: string };
  appStateChange: { isActive: boolean };
}

export interface PhoneStore {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

export interface PhoneNetwork {
  getStatus(): Promise<NetworkStatus>;
  addListener(event: "networkStatusChange", listener: (status: NetworkStatus) => void): void;
}

export interface NetworkStatus {
  connected: boolean;
}

export interface NativeHttp {
  request(request: NativeHttpRequest): Promise<NativeHttpReply>;
}

export interface NativeHttpRequest {
  url: string;
  method: string;
  headers?: Record<string, string>;
  data?: unknown;
  responseType: "arraybuffer";
}

export interface NativeHttpReply {
  status: number;
  headers?: Record<string, string>;
  /** Most shells hand bytes over as base64 text. */
  data?: unknown;
}

declare global {
  var phoneBridge: PhoneBridge | undefined;
}

export type NativePlatform = "android" | "ios";

export function nativePlatform(): NativePlatform | null {
  const platform = globalThis.phoneBridge?.platform;
  return platform === "android" || platform === "ios" ? platform : null;
}

export function isNativePlatform(): boolean {
  return nativePlatform() !== null;
}

export function phonePlugin<Name extends keyof PhonePlugins>(
  name: Name,
): PhonePlugins[Name] | undefined {
  return globalThis.phoneBridge?.plugins[name];
}
