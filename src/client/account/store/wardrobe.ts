/*
 * Importing this module hands PatternInput its cosmetics lookup and its preview renderer.
 */
import { resolvePlayerCosmetics } from "../../api/cosmetics/equippedCosmetics";
import { PatternInput } from "../../kit/widgets/PatternInput";
import { renderPatternPreview } from "./preview/patternPreview";

PatternInput.wardrobe = { resolvePlayerCosmetics, renderPatternPreview };
