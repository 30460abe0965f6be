// The panels of a match. They load together, when a match is near or the page is idle.
import "../hud/build/BuildMenu";
import "../hud/build/MobileBuildLaunchers";
import "../hud/build/UnitDisplay";
import "../hud/control/ControlPanel";
import "../hud/settings/SettingsModal";
import "../hud/sidebars/GameLeftSidebar";
import "../hud/sidebars/GameRightSidebar";
import "../hud/sidebars/ReplayPanel";
import "../hud/state/AlertFrame";
import "../hud/state/AttacksDisplay";
import "../hud/state/ImmunityTimer";
import "../hud/state/SpawnTimer";
import "../session/overlay/ConnectionStatusOverlay";

export { joinLobby } from "../session/match/joinLobby";
export { matchPage } from "./controller/matchPage";
