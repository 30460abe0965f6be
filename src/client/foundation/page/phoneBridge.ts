/** The native part of the phone app provides this object as the global `phoneBridge`. */
export interface PhoneBridge {
  /** "android" or "ios". Any other value means that a browser shows the app's page. */
  platform: string;
  /** Old versions of the app may lack some plugins. */
  plugins: Partial<PhonePlugins>;
}

export interface PhonePlugins {
  Http: NativeHttp;
  /** Storage without encryption. */
  Preferences: PhoneStore;
  /** Encrypted storage that only the app can read. */
  Credentials: PhoneStore;
  Network: PhoneNetwork;
  App: PhoneApp;
  /** A browser inside the app. */
  Browser: { open(options: { url: string }): Promise<void> };
  VoicePermissions: VoicePermissions;
  /** Two Android app shops, for purchases inside the app. */
  BazaarPurchase: PhoneShop;
  MyketPurchase: PhoneShop;
}

export interface PhoneShop {
  /** Opens the shop's payment window. The error may have a `code`, such as "canceled". */
  purchaseProduct(options: { productId: string }): Promise<ShopPurchase>;
  /** The player can buy the same product again only after this call. */
  consumePurchase(options: { purchaseToken: string }): Promise<unknown>;
  /** Purchases that are paid but not yet consumed. */
  getPurchasedProducts(): Promise<{ purchases?: ShopPurchase[] }>;
}

export interface ShopPurchase {
  purchaseToken: string;
  productId: string;
}

export interface VoicePermissions {
  /** Asks the player, if the phone requires it. */
  requestMicrophone(): Promise<{ granted: boolean }>;
  /** Returns the current permission without asking the player. */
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
  /** `canGoBack`: whether the page's history has an earlier entry. */
  backButton: { canGoBack: boolean };
  /** Sent when the player opens a link to the game on the phone. */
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
  /** Most versions of the app return the bytes as base64 text. */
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
