/*
 * Turns the cosmetics chosen in the settings into references, or into full data looked up in the
 * catalog. One path reads the choice as it is; the other first compares it with the account's
 * flares and corrects the settings where they don't match. The settings are the state that both
 * paths share, so any correction must be written before `readSelection` runs.
 */
import type {
  CosmeticsCatalog,
  PlayerCosmeticRefs,
  PlayerCosmetics,
} from "../../../protocol/cosmetics/cosmetics";
import { ownsFlag } from "../../../protocol/cosmetics/flagCatalog";
import {
  findPlayerPattern,
  resolveOwnedPattern,
  selectedPatternKey,
} from "../../../protocol/cosmetics/patterns";
import type { UserMeResponse } from "../../../protocol/services/account";
import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import { showMessage } from "../../foundation/page/showMessage";
import { UserSettings } from "../../foundation/settings/UserSettings";
import { translate } from "../../foundation/text/translate";
import { getUserMeIfKnown, reloadUserMe } from "../services/userMe";
import { getCosmetics, isClientOffline } from "./catalogCache";

const settings = new UserSettings();

/** The selected cosmetics, even if the player doesn't own them: for matches without others. */
export async function selectedCosmeticRefs(): Promise<PlayerCosmeticRefs> {
  return readSelection(await getCosmetics());
}

/**
 * The cosmetics for matches with others. Removes a selection that the account doesn't own. If that
 * can't be checked now, the selection stays, because the game server also checks it.
 */
export async function resolveEquippedCosmetics(): Promise<PlayerCosmeticRefs> {
  const [catalog, knownUser] = await Promise.all([
    getCosmetics(),
    isClientOffline() ? null : getUserMeIfKnown(),
  ]);
  // The player may have bought the selection in another tab.
  const isOutdated = knownUser && !ownsSelection(knownUser, catalog);
  // A second request is made only if a known account lacks the selection. `null` and `false` skip
  // it and pass through unchanged.
  const userMe = isOutdated ? await reloadUserMe() : knownUser;
  // Read the selection only now: the player may have changed it during the requests.
  if (userMe !== null) {
    // `null` means that ownership is unknown, so nothing is changed. `false` still clears a
    // selected pattern, whereas the flag is checked only against an account.
    if (catalog) replaceUnownedPattern(catalog, userMe);
    if (userMe) removeUnownedFlag(userMe);
  }
  return readSelection(catalog);
}

export async function selectedPlayerCosmetics(): Promise<PlayerCosmetics> {
  return cosmeticsFromRefs(await selectedCosmeticRefs(), await getCosmetics());
}

export async function resolvePlayerCosmetics(): Promise<PlayerCosmetics> {
  return cosmeticsFromRefs(await resolveEquippedCosmetics(), await getCosmetics());
}

function readSelection(catalog: CosmeticsCatalog | null): PlayerCosmeticRefs {
  const pattern = settings.getSelectedPatternName(catalog);
  return {
    flag: settings.getFlag(),
    color: settings.getSelectedColor(),
    patternName: pattern?.name,
    patternColorPaletteName: pattern?.colorPalette?.name,
  };
}

function cosmeticsFromRefs(
  { flag, color, patternName, patternColorPaletteName }: PlayerCosmeticRefs,
  catalog: CosmeticsCatalog | null,
): PlayerCosmetics {
  // Without a catalog the pattern is left out even if its name is known. The flag and the color
  // need no lookup and are kept.
  return {
    flag,
    color: color ? { color } : undefined,
    pattern:
      catalog && patternName
        ? findPlayerPattern(catalog, patternName, patternColorPaletteName)
        : undefined,
  };
}

function ownsSelection(
  { player: { flares = [] } }: UserMeResponse,
  catalog: CosmeticsCatalog | null,
): boolean {
  // Without a catalog the pattern can't be checked and counts as owned, so only the flag can then
  // make the account look outdated.
  const pattern = catalog && settings.getSelectedPatternName(catalog);
  const flag = settings.getFlag();
  const ownsPattern = !pattern || resolveOwnedPattern(pattern, flares, catalog) !== undefined;
  return ownsPattern && (!flag || ownsFlag(flares, flag));
}

function replaceUnownedPattern(catalog: CosmeticsCatalog, userMe: UserMeResponse | false): void {
  const selected = settings.getSelectedPatternName(catalog);
  if (!selected) return;
  const owned = userMe && resolveOwnedPattern(selected, userMe.player.flares, catalog);
  if (owned) {
    // Stores the name and palette that were resolved, not those that were selected, so the read
    // that follows returns the resolved ones.
    settings.setSelectedPatternName(selectedPatternKey(owned.name, owned.colorPalette?.name));
    return;
  }
  // The setting changes before the event is sent, so a listener that reads the settings in
  // response doesn't find the rejected pattern.
  settings.setSelectedPatternName(undefined);
  console.warn("Territory skin cleared: selected pattern does not match owned flares.");
  dispatchWindowEvent("pattern-selected", null);
  showMessage(translate("territory_patterns.equip_failed"));
}

function removeUnownedFlag(userMe: UserMeResponse): void {
  const flag = settings.getFlag();
  // An account without a flares list is checked like one with an empty list.
  if (flag && !ownsFlag(userMe.player.flares ?? [], flag)) settings.setFlag(undefined);
}
