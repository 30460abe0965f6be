/*
 * Loads the styles and the home elements, then starts the page.
 */
import "../kit/styles/main.css";
import "./homeElements";
import { bootstrap } from "./start/bootstrap";

void bootstrap();
