/*
 * Loads the player's achievements and shows them as a filtered list below a summary. Loading
 * starts when the element joins the page and again at each userMeResponse event. The category
 * lives in the shared achievementsFilter object, so other code can change it and announce that
 * with an event, while the switch for completed ones belongs to this element. Without the
 * capability, the panel neither loads nor draws.
 */
import { html, LitElement, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import { keyed } from "lit/directives/keyed.js";
import type { AchievementInfo, MyAchievements } from "../../../protocol/services/profile";
import { fetchMyAchievements } from "../../api/services/profiles";
import { hasParityCapability } from "../../foundation/page/runtimeConfig";
import { localNumber } from "../../foundation/text/numberTexts";
import { translate } from "../../foundation/text/translate";
import { onDocument } from "../../kit/pageListeners";
import { profileIconPaths, renderProfileIcon } from "../../kit/profileIcon";
import { achievementsFilter } from "./achievementsFilter";
import { ProfileLevelRing, ProgressBar } from "./ProfileLevelRing";
import { achievementDescription, achievementTitle } from "./profileTexts";

/**
 * The order of the keys is the order of the tabs. Each key also completes a text key, so a new
 * entry needs a text of its own. The key all is no category to compare with: it lets everything
 * through.
 */
const filters = {
  all: profileIconPaths.trophy,
  public: profileIconPaths.publicTier,
  solo: profileIconPaths.soloMedal,
  level: profileIconPaths.level,
  event: profileIconPaths.trophy,
} as const;

/**
 * Has plain string keys, so it can be asked for a category that has no tab. renderCard then falls
 * back to the trophy.
 */
const categoryIcons: ReadonlyMap<string, string> = new Map(Object.entries(filters));

/** The player's achievements, with the progress of those that are still locked. */
@customElement("achievements-panel")
export class AchievementsPanel extends LitElement {
  /**
   * Null before the first answer and after a load that brought nothing. Unless a load is running,
   * render then says that the achievements are unavailable.
   */
  @state() private data: MyAchievements | null = null;
  @state() private loading = false;
  @state() private showCompleted = false;

  /**
   * Numbers the loads. It is not a state, because a change needs no new render.
   */
  private loadCount = 0;

  override createRenderRoot(): this {
    // Draws into the element itself and not into a shadow root, so the styles of the page reach
    // the content.
    return this;
  }

  override connectedCallback(): void {
    super.connectedCallback();
    void this.load();
  }

  @onDocument("account-achievements-filter")
  handleFilter(): void {
    // Lit doesn't watch the shared filter object, so the new render must be requested by hand.
    this.requestUpdate();
  }

  @onDocument("userMeResponse")
  async load(): Promise<void> {
    if (!hasParityCapability("achievements")) return;
    // If load 1 answers after load 2 has begun, the numbers differ and its data is dropped. It
    // also leaves the loading flag alone, which now belongs to load 2.
    const load = ++this.loadCount;
    this.loading = true;
    const data = await fetchMyAchievements();
    // Another player may have signed in meanwhile.
    if (load !== this.loadCount) return;
    this.data = data || null;
    this.loading = false;
  }

  override render() {
    if (!hasParityCapability("achievements")) return nothing;
    if (this.loading) {
      return html`
        <p class="achievements-notice" role="status">
          <span class="size-6 animate-spin rounded-full border-4 border-white/20 border-t-white"></span>
          ${translate("achievements.loading")}
        </p>
      `;
    }
    if (!this.data) {
      return html`<p class="achievements-notice">${translate("achievements.unavailable")}</p>`;
    }
    const { category } = achievementsFilter;
    const shown = listAchievements(this.data.achievements, category, this.showCompleted);
    // Each category has a list of its own, which begins at its first achievement.
    const list = keyed(category, html`<ul class="achievements">${shown.map(renderCard)}</ul>`);
    return html`
      ${renderSummary(this.data)} ${this.renderFilters()}
      <label class="achievements-switch">
        <input
          type="checkbox"
          .checked=${this.showCompleted}
          @change=${({ target }: Event) => {
            this.showCompleted = (target as HTMLInputElement).checked;
          }}
        />
        ${translate("achievements.show_completed")}
      </label>
      ${shown.length > 0 ? list : this.renderEmpty()}
    `;
  }

  private renderFilters() {
    return html`
      <div class="flex flex-wrap gap-2" role="tablist">
        ${(Object.keys(filters) as (keyof typeof filters)[]).map(
          (filter) => html`
            <button
              type="button"
              class="choice-pill"
              role="tab"
              aria-selected=${achievementsFilter.category === filter}
              @click=${() => {
                achievementsFilter.category = filter;
                this.requestUpdate();
              }}
            >
              ${renderProfileIcon(filters[filter], "size-5", 20)} ${translate(`achievements.filter_${filter}`)}
            </button>
          `,
        )}
      </div>
    `;
  }

  private renderEmpty() {
    return html`
      <p class="achievements-notice">
        ${renderProfileIcon(profileIconPaths.trophy, "size-12 opacity-40", 48)}
        ${translate(this.showCompleted ? "achievements.empty" : "achievements.all_completed")}
      </p>
    `;
  }
}

/**
 * With the filter "solo" and showCompleted false, the locked achievements of that category remain,
 * in the order in which they came.
 */
function listAchievements(
  achievements: readonly AchievementInfo[],
  filter: string,
  showCompleted: boolean,
): AchievementInfo[] {
  return achievements.filter(
    ({ category, unlocked }) =>
      (filter === "all" || category === filter) && (showCompleted || !unlocked),
  );
}

function renderSummary({ level, xp, xpToNextLevel, summary: { unlocked, total } }: MyAchievements) {
  // 7 of 30 gives 23. A total of 0 would give NaN, so it counts as 0 percent. Rounding can reach
  // 100 early, as with 299 of 300.
  const percent = total > 0 ? Math.round((unlocked / total) * 100) : 0;
  const counts = { unlocked: localNumber(unlocked), total: localNumber(total) };
  return html`
    <div class="achievements-summary">
      ${ProfileLevelRing(level, xp, xpToNextLevel, true)}
      <div class="min-w-0 flex-1">
        <p class="flex justify-between gap-2 font-bold text-white">
          <span>${translate("achievements.summary", counts)}</span>
          <span>${localNumber(percent)}%</span>
        </p>
        ${ProgressBar(percent)}
      </div>
    </div>
  `;
}

function renderCard(achievement: AchievementInfo) {
  // progressRatio is a fraction: 0.24 fills the bar to 24 percent. The bar also needs a threshold,
  // so a locked achievement without one shows its numbers alone.
  const { category, unlocked, currentValue, nextThreshold, progressRatio } = achievement;
  const icon = categoryIcons.get(category) ?? profileIconPaths.trophy;
  // Without a next threshold the target is the current value, so 12 gives 12 of 12 and not a
  // missing number.
  const progress = {
    current: localNumber(currentValue),
    target: localNumber(nextThreshold ?? currentValue),
  };
  return html`
    <li class="achievement ${unlocked ? "unlocked" : ""}" data-category=${category}>
      ${renderProfileIcon(icon, "size-10", 40)}
      <div class="min-w-0 flex-1">
        <h3 class="font-bold text-white"><bdi>${achievementTitle(achievement)}</bdi></h3>
        <p class="profile-hint line-clamp-2">${achievementDescription(achievement)}</p>
        <p class="achievement-status">
          ${
            unlocked
              ? translate("achievements.completed")
              : html`<span class="ltr-number">${translate("achievements.progress", progress)}</span>`
          }
        </p>
        ${!unlocked && nextThreshold ? ProgressBar(Math.round(progressRatio * 100)) : nothing}
      </div>
      ${unlocked ? renderProfileIcon(profileIconPaths.check, "size-6", 24) : nothing}
    </li>
  `;
}

declare global {
  interface HTMLElementTagNameMap {
    "achievements-panel": AchievementsPanel;
  }
}
