import type { UserMeResponse } from "../../../protocol/services/account";
import { discordAvatarUrl } from "../../foundation/platform/discordAvatarUrl";
import { translate } from "../../foundation/text/translate";

type Look = "avatar" | "badge" | "guest" | "sign-in";

/** The ids of the parts inside the button, and the looks in which each part is visible. */
const parts: Record<string, readonly Look[]> = {
  "nav-account-avatar": ["avatar"],
  "nav-account-person-icon": ["badge", "guest", "sign-in"],
  "nav-account-email-badge": ["badge"],
  "nav-account-signin-text": ["guest", "sign-in"],
};

/** Counts the calls, so that an avatar that fails late does not change a newer look. */
let latestCall = 0;

/** Shows the player's avatar or sign-in state on the account button of the menu. */
export function updateNavAccountButton(userMe: UserMeResponse | false, isGuest: boolean): void {
  const button = document.getElementById("nav-account-button");
  if (!button) return;
  const call = ++latestCall;
  const { discord, phone, email } = userMe ? userMe.user : {};
  const withoutAvatar = phone || email ? "badge" : "sign-in";
  const avatarUrl = discord && discordAvatarUrl(discord);
  if (!avatarUrl) {
    const isNamed = withoutAvatar === "badge";
    show(button, !isNamed && isGuest ? "guest" : withoutAvatar);
    return;
  }
  const avatar = document.querySelector<HTMLImageElement>("img#nav-account-avatar");
  if (avatar) {
    avatar.alt = translate("main.user_avatar_alt", {
      username: discord.global_name ?? discord.username,
    });
    avatar.onload = () => {
      avatar.onerror = null;
    };
    avatar.onerror = () => {
      if (call !== latestCall) return;
      avatar.removeAttribute("src");
      show(button, withoutAvatar);
    };
    avatar.src = avatarUrl;
  }
  show(button, "avatar");
}

function show(button: HTMLElement, look: Look): void {
  for (const [id, looks] of Object.entries(parts)) {
    document.getElementById(id)?.classList.toggle("hidden", !looks.includes(look));
  }
  const isFramed = look === "badge" || look === "sign-in";
  for (const border of ["border", "border-white/20"]) button.classList.toggle(border, isFramed);
  const text = document.getElementById("nav-account-signin-text");
  if (look !== "guest" || !text) return;
  text.dataset.i18n = "main.guest";
  text.textContent = translate("main.guest");
}
