import { html, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import type {
  ColorPalette,
  CosmeticsCatalog,
  PaletteRef,
  PatternInfo,
  PlayerPattern,
} from "../../../protocol/cosmetics/cosmetics";
import { ownsFlag } from "../../../protocol/cosmetics/flagCatalog";
import { patternRequiresPalette, selectedPatternKey } from "../../../protocol/cosmetics/patterns";
import type { UserMeResponse } from "../../../protocol/services/account";
import { getCosmetics } from "../../api/cosmetics/catalogCache";
import { resolvePlayerCosmetics } from "../../api/cosmetics/equippedCosmetics";
import { patternPurchaseState } from "../../api/cosmetics/patternPurchaseState";
import {
  getUserMeCached,
  getUserMeIfKnown,
  hasLinkedAccount,
  updateProfilePrefs,
} from "../../api/services/userMe";
import { fetchWalletMeCached, purchaseCosmeticWithCoins } from "../../api/services/wallet";
