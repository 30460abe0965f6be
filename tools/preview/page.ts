import "../../src/client/kit/styles/main.css";
import "../../src/client/app/match/matchElements";
import "../../src/client/hud/messages/HeadsUpMessage";
import "../../src/client/i18n/LangSelector";
import { ensureCanonicalLangSelector } from "../../src/client/app/start/ensureCanonicalLangSelector";
import { MatchPreview } from "./MatchPreview";
import { measure } from "./measure";

declare global {
  interface Window {
    /** The functions that the programs of this folder call in the page. */
    preview: typeof preview;
    match: MatchPreview;
  }
}

const preview = { MatchPreview, measure };
window.preview = preview;
ensureCanonicalLangSelector();
