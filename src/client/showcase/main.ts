import "../kit/styles/main.css";
import { render } from "lit";
import { allViews } from "./allViews";
import { showStage } from "./stage";

// "#fa" and "#en" show the page itself, in the width of the window.
const language = location.hash.slice(1);
if (language) await showStage(language);
else render(allViews(), document.body);
