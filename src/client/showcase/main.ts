import "../kit/styles/main.css";
import { render } from "lit";
import { allViews } from "./allViews";
import { showStage } from "./stage";

// With "#fa" or "#en", the elements fill the window. Otherwise, several frames show them.
const language = location.hash.slice(1);
if (language) await showStage(language);
else render(allViews(), document.body);
