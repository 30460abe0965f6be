import "../../src/client/kit/styles/main.css";
import { MatchPreview } from "./MatchPreview";
import { measure } from "./measure";

declare global {
  interface Window {
    /** What the programs of this folder do to the page. */
    preview: typeof preview;
    match: MatchPreview;
  }
}

const preview = { MatchPreview, measure };
window.preview = preview;
