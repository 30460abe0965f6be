/*
 * Builds the account page of a signed-in player as Lit templates, with no state of its own. The
 * caller passes the profile, the flags and the callbacks in one object, and has to render again
 * when they change. Some sections depend on the data or on a runtime capability, so an account
 * without Discord or achievements gets a shorter page. The imports without names are there for
 * their side effect: they define custom elements that the templates use as tags.
 */
import { html, nothing, type TemplateResult } from "lit";
import type { UserMeResponse } from "../../../protocol/services/account";
import { hasParityCapability } from "../../foundation/page/runtimeConfig";
import { leftToRight } from "../../foundation/text/textDirection";
import { translate } from "../../foundation/text/translate";
import { profileIconPaths, renderProfileIcon } from "../../kit/profileIcon";
import { groupedNumber } from "../profile/profileTexts";
import "../../competitive/duels/DuelChallengeInbox";
import "../name/UsernameInput";
import "../profile/AchievementsPanel";
import "../store/flags/FlagInput";
import "../store/wardrobe";
import "./DiscordUserHeader";

interface AccountView {
  userMe: UserMeResponse;
  /** Whether to ask a new player for a name. */
  asksForName: boolean;
  /**
   * While true, the save button is disabled and its label says that saving is under way.
   */
  isSavingName: boolean;
  /**
   * Finished text, shown as it is and not translated here. Null shows no message.
   */
  nameError: string | null;
  /**
   * Gets no name as an argument, so the caller has to obtain the typed name itself.
   */
  saveName: () => void;
  /**
   * Runs at each input event that reaches the name form, so an old error can disappear as soon as
   * the player types.
   */
  clearNameError: () => void;
  openProfile: () => void;
  logOut: () => void;
}

/** The account page of a player who is signed in. */
export function renderAccount(view: AccountView): TemplateResult {
  const { discord } = view.userMe.user;
  return html`
    <div class="account">
      ${
        discord
          ? html`
            <section class="app-section-card">
              <h2 class="profile-heading">${translate("account_modal.connected_as")}</h2>
              <discord-user-header .data=${discord}></discord-user-header>
            </section>
          `
          : nothing
      }
      ${
        view.asksForName
          ? html`
            <p class="account-welcome" role="status">
              ${translate("account_modal.new_user_display_name_prompt")}
            </p>
          `
          : nothing
      }
      ${renderNameEditor(view)}
      ${
        hasParityCapability("challengeDuels")
          ? html`
            <section class="app-section-card"><duel-challenge-inbox></duel-challenge-inbox></section>
          `
          : nothing
      }
      ${hasParityCapability("achievements") ? renderAchievements(view) : nothing}
      ${renderLinkedAccount(view)}
    </div>
  `;
}

/**
 * The button has no type and therefore submits the form. The handler cancels the browser's own
 * submission, which would load the page anew, and calls saveName instead. With novalidate, the
 * browser's checks can't hold back the submit event.
 */
function renderNameEditor(view: AccountView) {
  const { isSavingName, nameError, saveName, clearNameError } = view;
  return html`
    <form
      class="app-section-card flex flex-col gap-3"
      novalidate
      @input=${clearNameError}
      @submit=${(event: Event) => {
        event.preventDefault();
        saveName();
      }}
    >
      <div class="flex items-start gap-2">
        <div class="min-w-0 flex-1">
          <h2 class="profile-heading">✏️ ${translate("account_modal.display_name_title")}</h2>
          <p class="profile-hint">${translate("account_modal.display_name_hint")}</p>
        </div>
        <pattern-input adaptive-size></pattern-input>
        <flag-input class="size-12"></flag-input>
      </div>
      <username-input id="account-username-input" display-name-mode></username-input>
      <button class="o-button self-start" ?disabled=${isSavingName}>
        ${translate(isSavingName ? "account_modal.saving_display_name" : "account_modal.save_display_name")}
      </button>
      ${nameError ? html`<p class="account-error" role="alert">${nameError}</p>` : nothing}
    </form>
  `;
}

/**
 * Relies on renderAccount to check the achievements capability. The level is left out when the
 * player has no progress, and the profile button when there is no public id. The panel gets no
 * data from here: it loads its own.
 */
function renderAchievements({ userMe: { player }, openProfile }: AccountView) {
  return html`
    <section class="app-section-card flex flex-col gap-4">
      ${player.progress ? renderLevel(player.progress) : nothing}
      <div class="flex flex-wrap items-center justify-between gap-2">
        <h2 class="profile-heading flex items-center gap-2">
          ${renderProfileIcon(profileIconPaths.trophy, "size-6", 24)}
          ${translate("account_modal.achievements_title")}
        </h2>
        ${
          player.publicId
            ? html`
              <button type="button" class="setting-small-button" @click=${openProfile}>
                ${translate("account_modal.view_public_profile")}
              </button>
            `
            : nothing
        }
      </div>
      <achievements-panel></achievements-panel>
    </section>
  `;
}

/**
 * Takes progress that can't be null, so the caller must check it first. An xp of 1200 with 300 to
 * the next level appears as two separate texts beside the level.
 */
function renderLevel({
  level,
  xp,
  xpToNextLevel,
}: NonNullable<UserMeResponse["player"]["progress"]>) {
  return html`
    <p class="account-level">
      <b>${translate("profile.level")} ${groupedNumber(level)}</b>
      <span>${groupedNumber(xp)} ${translate("profile.xp_short")}</span>
      <span>${translate("profile.xp_to_next", { n: groupedNumber(xpToNextLevel) })}</span>
    </p>
  `;
}

function renderLinkedAccount({ userMe: { user }, logOut }: AccountView) {
  // A phone number takes precedence over an email address. With neither, the heading and the text
  // are left out, but the button to log out stays.
  const contact = user.phone || user.email;
  return html`
    <section class="app-section-card flex flex-wrap items-center justify-between gap-3">
      ${
        contact
          ? html`
            <div class="min-w-0">
              <h2 class="profile-heading">${translate("account_modal.linked_account_section")}</h2>
              <p class="break-words">
                ${translate("account_modal.linked_account", { account_name: leftToRight(contact) })}
              </p>
            </div>
          `
          : nothing
      }
      <button type="button" class="o-button secondary" @click=${logOut}>
        ${translate("account_modal.log_out")}
      </button>
    </section>
  `;
}
