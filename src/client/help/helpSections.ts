/*
 * Renders the contents of the help page's sections from tables of text keys, picture names and
 * actions. The exported functions turn these tables into Lit templates through small shared
 * helpers for pictures, signs, keys and tables. The tables hold keys instead of finished texts, so
 * translation happens at each rendering and not when the module loads. The only outside data are
 * the player's keys, given to `renderHotkeys`, and the icons of the build catalogue.
 */
import { html, nothing, type TemplateResult } from "lit";
import { type BuildableType, UnitType } from "../../protocol/vocabulary";
import { buildCatalogue, typesOf } from "../foundation/buildCatalogue";
import { staticAssetUrl } from "../foundation/staticAssets";
import type { TextKeyPart } from "../foundation/text/textKeys";
import { translate } from "../foundation/text/translate";
import { type HelpIcon, helpIcon, mouseGlyph } from "./helpIcons";
import { getKeyLabel, type HelpAction, type HelpKeybinds } from "./helpKeybinds";

// The sections of the help page. Keys of texts are written without their prefix "help_modal.",
// and icons by their path below "images".

type Text = TextKeyPart<"help_modal.">;
/** The keys of texts that also have a description. */
type Described = Text & TextKeyPart<"help_modal.", "_desc">;

const text = (key: Text) => translate(`help_modal.${key}`);

const card = "rounded-2xl border border-white/10 bg-white/5 p-4";

/**
 * `content` may be whatever Lit can render, such as one template or the array from `renderPanels`.
 * The empty span fills the rest of the heading's row with a fading line, which is mirrored for
 * right-to-left languages.
 */
export function renderSection(icon: HelpIcon, title: string, content: unknown): TemplateResult {
  return html`
    <section class="flex flex-col gap-4">
      <h2 class="flex items-center gap-3 text-lg font-bold tracking-wider text-white uppercase">
        ${helpIcon(icon)} ${title}
        <span
          class="h-px flex-1 bg-linear-to-r from-white/30 to-transparent rtl:bg-linear-to-l"
        ></span>
      </h2>
      ${content}
    </section>
  `;
}

/**
 * `file` is a name without folder or ending: "controlPanel" becomes
 * "/images/helpModal/controlPanel.webp". Lazy loading lets the browser put off pictures that are
 * far down the page.
 */
function renderPicture(file: string, altKey: Text, className = ""): TemplateResult {
  return html`
    <img
      class="h-auto max-w-full rounded-xl ${className}"
      src=${staticAssetUrl(`/images/helpModal/${file}.webp`)}
      alt=${text(altKey)}
      loading="lazy"
      draggable="false"
    />
  `;
}

// Keys.

const plus = html`<span class="text-white/60">+</span>`;

/**
 * The tags are broken inside their brackets so that no white space gets into the key. The fixed
 * direction keeps labels such as "Num 8" in order on right-to-left pages.
 */
export function renderKey(code: string): TemplateResult {
  return html`<kbd
    class="inline-flex h-8 min-w-8 items-center justify-center rounded-lg border-b-4 border-black/60
      bg-raised px-2 font-mono text-sm font-bold whitespace-nowrap text-white rtl:font-sans"
    dir="ltr"
    >${getKeyLabel(code)}</kbd
  >`;
}

/**
 * A string names an action, whose current key is looked up; a template is shown as it is.
 */
type KeyPart = HelpAction | TemplateResult;

const wheelTurned = html`
  ${mouseGlyph("wheel")}<span class="flex flex-col text-xs leading-none">
    <span>↑</span><span>↓</span>
  </span>
`;

/**
 * One row of the table each, with the parts in the order shown. Parts joined by `plus` are pressed
 * together, while parts without it are separate keys, as in the zoom row. An action may have
 * several rows: the attack ratio has one for its two keys and one for Shift with the wheel.
 */
const hotkeys: readonly (readonly [action: Text, ...parts: KeyPart[]])[] = [
  ["action_alt_view", "toggleView"],
  ["action_coordinate_grid", "coordinateGrid"],
  ["action_push_to_talk", "pushToTalk"],
  ["bomb_direction", "swapDirection"],
  ["action_attack_altclick", "shiftKey", plus, mouseGlyph("left")],
  ["action_build", "modifierKey", plus, mouseGlyph("left")],
  ["action_emote", "altKey", plus, mouseGlyph("left")],
  ["action_center", "centerCamera"],
  ["action_zoom", "zoomOut", "zoomIn"],
  ["action_move_camera", "moveUp", "moveLeft", "moveDown", "moveRight"],
  ["action_ratio_change", "attackRatioDown", "attackRatioUp"],
  ["action_ratio_change", "shiftKey", plus, wheelTurned],
  ["action_reset_gfx", "altKey", plus, "resetGfx"],
  ["action_auto_upgrade", mouseGlyph("wheel")],
];

/**
 * With the default keys, the row "action_zoom" shows Q and E. The cell is kept left to right in
 * every language, so that a combination reads with its modifier first.
 */
export function renderHotkeys(keybinds: HelpKeybinds): TemplateResult {
  return renderTable(
    ["table_key", "table_action"],
    hotkeys.map(([action, ...parts]) => [
      html`<span class="flex max-w-[200px] flex-wrap items-center gap-1 rtl:justify-end" dir="ltr">
        ${parts.map((part) => (typeof part === "string" ? renderKey(keybinds[part]) : part))}
      </span>`,
      text(action),
    ]),
  );
}

/**
 * `heads` are text keys and are translated here, but cells must be finished content. A row needs
 * as many cells as there are heads, in the same order; the types do not check this.
 */
function renderTable(heads: readonly Text[], rows: readonly unknown[][]): TemplateResult {
  return html`
    <div class="overflow-x-auto rounded-2xl border border-white/10">
      <table class="w-full border-collapse text-start text-sm hyphens-auto">
        <thead class="bg-white/10 text-white">
          <tr>
            ${heads.map((head) => html`<th class="px-2 py-2 text-start sm:px-4">${text(head)}</th>`)}
          </tr>
        </thead>
        <tbody>
          ${rows.map(
            (cells) => html`
              <tr class="border-t border-white/10">
                ${cells.map((cell) => html`<td class="px-2 py-2 sm:px-4">${cell}</td>`)}
              </tr>
            `,
          )}
        </tbody>
      </table>
    </div>
  `;
}

// The panels of a match.

interface Panel {
  /**
   * Gives the heading, and with "_desc" added, the description. `Described` admits only keys for
   * which both texts exist.
   */
  key: Described;
  /**
   * Maps a picture's file name to the key of its alternative text. The pictures appear in the
   * order written.
   */
  pictures: Readonly<Record<string, Text>>;
  /**
   * Left out for panels that need no list below the description.
   */
  details?: readonly Text[];
}

/**
 * A panel with one picture reuses its heading as the alternative text. The events panel has two,
 * so each gets a text that tells them apart.
 */
const panels: readonly Panel[] = [
  { key: "ui_leaderboard", pictures: { leaderboard2: "ui_leaderboard" } },
  {
    key: "ui_control",
    pictures: { controlPanel: "ui_control" },
    details: ["ui_gold", "ui_attack_ratio"],
  },
  {
    key: "ui_events",
    pictures: { eventsPanel: "picture_events", eventsPanelAttack: "picture_events_attack" },
    details: ["ui_events_alliance", "ui_events_attack", "ui_events_quickchat"],
  },
  {
    key: "ui_options",
    pictures: { options2: "ui_options" },
    details: ["option_pause", "option_timer", "option_exit", "option_settings"],
  },
  { key: "ui_playeroverlay", pictures: { playerInfoOverlay: "ui_playeroverlay" } },
];

/**
 * Returns one card per panel. On narrow screens the description moves below the pictures.
 */
export function renderPanels(): TemplateResult[] {
  return panels.map(
    ({ key, pictures, details }) => html`
      <div class="${card} grid gap-4 md:grid-cols-2 md:items-center">
        <div class="flex flex-col items-center gap-2">
          <h3 class="font-bold text-white">${text(key)}</h3>
          ${Object.entries(pictures).map(([file, altKey]) => renderPicture(file, altKey))}
        </div>
        <div>
          <p>${text(`${key}_desc`)}</p>
          ${
            details
              ? html`<ul class="mt-3 list-disc ps-5">
                ${details.map((detail) => html`<li class="mt-1">${text(detail)}</li>`)}
              </ul>`
              : nothing
          }
        </div>
      </div>
    `,
  );
}

// The menus.

type Signs = readonly (readonly [icon: string, key: Text])[];

/**
 * Catalogue icons and the signs of the menus share this rule: a name without a dot is an SVG, so
 * "InfoIcon" becomes "/images/InfoIcon.svg", while "helpModal/stopTrading.webp" stays as it is.
 * The `alt` is empty because a text beside the sign already says what it means.
 */
function renderSign(icon: string): TemplateResult {
  const file = icon.includes(".") ? icon : `${icon}.svg`;
  return html`<img
    class="size-8 shrink-0 object-contain"
    src=${staticAssetUrl(`/images/${file}`)}
    alt=""
    loading="lazy"
    draggable="false"
  />`;
}

/**
 * Renders a list with an icon before each text, in the order given.
 */
function renderSigns(signs: Signs): TemplateResult {
  return html`
    <ul class="flex flex-col gap-3">
      ${signs.map(
        ([icon, key]) => html`
          <li class="flex items-center gap-3">${renderSign(icon)}<span>${text(key)}</span></li>
        `,
      )}
    </ul>
  `;
}

/**
 * Shows the menu in two pictures, the second for an ally, above or beside one common list of
 * signs. The list therefore includes actions for both cases, such as asking for an alliance and
 * betraying an ally.
 */
export function renderRadialMenu(): TemplateResult {
  return html`
    <div class="${card} grid gap-6 md:grid-cols-2 md:items-center">
      <div class="flex flex-wrap justify-center gap-4">
        ${renderPicture("radialMenu2", "radial_title", "w-44")}
        ${renderPicture("radialMenuAlly", "picture_radial_ally", "w-44")}
      </div>
      <div class="flex flex-col gap-4">
        <p>${text("radial_desc")}</p>
        ${renderSigns([
          ["BuildIconWhite", "radial_build"],
          ["InfoIcon", "radial_info"],
          ["BoatIconWhite", "radial_boat"],
          ["AllianceIconWhite", "info_alliance"],
          ["TraitorIconWhite", "ally_betray"],
          ["DonateTroopIconWhite", "radial_donate_troops"],
          ["DonateGoldIconWhite", "radial_donate_gold"],
        ])}
      </div>
    </div>
  `;
}

export function renderInfoMenus(): TemplateResult {
  // `kind` completes the keys: "enemy" gives "info_enemy_panel" and "info_enemy_desc". Its narrow
  // type lets the compiler check both; a plain string would not do.
  const menu = (kind: "enemy" | "ally", picture: TemplateResult, signs: Signs) => html`
    <div class="${card} flex flex-col gap-4">
      <h3 class="text-center font-bold text-white">${text(`info_${kind}_panel`)}</h3>
      <div class="flex justify-center">${picture}</div>
      <p>${text(`info_${kind}_desc`)}</p>
      ${renderSigns(signs)}
    </div>
  `;
  return html`
    <div class="grid gap-4 md:grid-cols-2">
      ${menu("enemy", renderPicture("infoMenu2", "picture_enemy_info"), [
        ["ChatIconWhite", "info_chat"],
        ["TargetIconWhite", "info_target"],
        ["AllianceIconWhite", "info_alliance"],
        ["EmojiIconWhite", "info_emoji"],
        ["helpModal/stopTrading.webp", "info_trade"],
      ])}
      ${menu("ally", renderPicture("infoMenu2Ally", "picture_ally_info"), [
        ["TraitorIconWhite", "ally_betray"],
        ["DonateTroopIconWhite", "ally_donate"],
        ["DonateGoldIconWhite", "ally_donate_gold"],
      ])}
    </div>
  `;
}

/**
 * The `Record` must cover every buildable type, so a new one does not compile until it has a text
 * here. `Described` also demands its description.
 */
const buildingTexts: Readonly<Record<BuildableType, Described>> = {
  [UnitType.City]: "build_city",
  [UnitType.DefensePost]: "build_defense",
  [UnitType.Port]: "build_port",
  [UnitType.Factory]: "build_factory",
  [UnitType.Warship]: "build_warship",
  [UnitType.MissileSilo]: "build_silo",
  [UnitType.SAMLauncher]: "build_sam",
  [UnitType.AtomBomb]: "build_atom",
  [UnitType.HydrogenBomb]: "build_hydrogen",
  [UnitType.MIRV]: "build_mirv",
};

/**
 * Names and descriptions come from the table above, but icons from the build catalogue, so a
 * changed icon there also appears here.
 */
export function renderBuildMenu(): TemplateResult {
  return html`
    <p>${text("build_menu_desc")}</p>
    ${renderTable(
      ["build_name", "build_icon", "build_desc"],
      typesOf(buildingTexts).map((type) => {
        const key = buildingTexts[type];
        return [text(key), renderSign(buildCatalogue[type].icon), text(`${key}_desc`)];
      }),
    )}
  `;
}

/**
 * File and text names are kept apart because they can differ, as "traitor2" and "traitor" do. The
 * intersection type demands two texts for a name, one with "icon_" and one with "picture_".
 */
const playerIcons: readonly (readonly [
  file: string,
  name: TextKeyPart<"help_modal.icon_"> & TextKeyPart<"help_modal.picture_">,
])[] = [
  ["crown", "crown"],
  ["traitor2", "traitor"],
  ["ally2", "ally"],
  ["embargo", "embargo"],
  ["allianceRequest", "request"],
];

/**
 * For "crown", the caption is "icon_crown" and the alternative text is "picture_crown", so a
 * screen reader does not hear the caption twice.
 */
export function renderPlayerIcons(): TemplateResult {
  return html`
    <p>${text("icon_desc")}</p>
    <div class="grid grid-cols-2 gap-4 lg:grid-cols-3">
      ${playerIcons.map(
        ([file, name]) => html`
          <figure class="${card} flex flex-col items-center gap-3 text-center text-sm">
            ${renderPicture(file, `picture_${name}`, "w-full max-w-56")}
            <figcaption>${text(`icon_${name}`)}</figcaption>
          </figure>
        `,
      )}
    </div>
  `;
}
