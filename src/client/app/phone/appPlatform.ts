/*
 * Connects the phone's App plugin to the rest of the client. Back presses go first to the handler
 * kept in the lifecycle module, moves to and from the background pause or resume sound, and opened
 * links become routes in the browser history. When the plugin is missing, a warning is logged and
 * no listener is added.
 */
import { appDeepLinkToRoute } from "../../api/routing/deepLinks";
import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import { type PhoneApp, phonePlugin } from "../../foundation/page/phoneBridge";
import { notifyAppBackground } from "../../session/overlay/activeGameSession";
import { handlePaymentReturn } from "../controller/paymentReturn";
import {
  handleAppForeground,
  handleBackButton,
  runAppLifecycleHook,
  suspendAppAudio,
} from "./lifecycle";

declare global {
  interface WindowEventMap {
    /** A link that was opened on the phone has changed the address. */
    "app-url-opened": CustomEvent<{ url: string }>;
  }
}

/** Handles the phone's back button, opened links, and the app's moves to the background. */
export function initAppPlatform(): void {
  runAppLifecycleHook();
  try {
    const app = phonePlugin("App");
    if (!app) throw new Error("the App plugin is missing");
    listenTo(app);
    runAppLifecycleHook();
  } catch (error) {
    console.warn("[AppPlatform] App plugin not available:", error);
  }
}

function listenTo(app: PhoneApp): void {
  app.addListener("backButton", ({ canGoBack }) => {
    // A handler that reacts ends the press here. Otherwise the page goes back, or the app exits
    // when there is no page to go back to.
    if (handleBackButton()) return;
    if (canGoBack) history.back();
    else app.exitApp();
  });
  app.addListener("appUrlOpen", ({ url }) => openLink(url));
  app.addListener("appStateChange", ({ isActive }) => {
    if (isActive) {
      handleAppForeground();
    } else {
      suspendAppAudio();
      notifyAppBackground();
    }
  });
}

function openLink(link: string): void {
  const route = appDeepLinkToRoute(link);
  if (route === null || handlePaymentReturn(route)) return;
  // pushState fires no popstate event, so the event below announces the new address.
  history.pushState(null, "", route);
  dispatchWindowEvent("app-url-opened", { url: route });
}
