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
import { getUserMeIfKnown } from "../services/userMe";
import { getCosmetics, isClientOffline } from "./catalogCache";

const settings = new UserSettings();

/** What the player has chosen to wear, owned or not: for matches that nobody else sees. */
export async function selectedCosmeticRefs(): Promise<PlayerCosmeticRefs> {
  return readSelection(await getCosmetics());
}

/**
 * What the player wears among others. A choice that the account does not own is given up;
 * one that cannot be checked now stays, for the game server checks it anyway.
 */
export async function resolveEquippedCosmetics(): Promise<PlayerCosmeticRefs> {
  const [catalog, userMe] = await Promise.all([
    getCosmetics(),
    isClientOffline() ? null : getUserMeIfKnown(),
  ]);
  // The choice is read only now: the player may have made another one in the meantime.
  if (userMe !== null) {
    if (catalog) keepOwnedPattern(catalog, userMe);
    if (userMe) keepOwnedFlag(userMe);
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
  return {
    flag,
    color: color ? { color } : undefined,
    pattern:
      catalog && patternName
        ? findPlayerPattern(catalog, patternName, patternColorPaletteName)
        : undefined,
  };
}

function keepOwnedPattern(catalog: CosmeticsCatalog, userMe: UserMeResponse | false): void {
  const selected = settings.getSelectedPatternName(catalog);
  if (!selected) return;
  const owned = userMe && resolveOwnedPattern(selected, userMe.player.flares, catalog);
  if (owned) {
    settings.setSelectedPatternName(selectedPatternKey(owned.name, owned.colorPalette?.name));
    return;
  }
  settings.setSelectedPatternName(undefined);
  console.warn("Territory skin cleared: selected pattern does not match owned flares.");
  dispatchWindowEvent("pattern-selected", null);
  showMessage(translate("territory_patterns.equip_failed"));
}

function keepOwnedFlag(userMe: UserMeResponse): void {
  const flag = settings.getFlag();
  if (flag && !ownsFlag(userMe.player.flares ?? [], flag)) settings.setFlag(undefined);
}
