// The panels of a match. They load together, when a player joins a match or the page is idle.
import { purchasePattern } from "../../account/store/purchasePattern";
import { WinModal } from "../../interaction/result/WinModal";
import "../../account/store/PatternButton";
import "../../hud/building/BuildMenu";
import "../../hud/building/MobileBuildLaunchers";
import "../../hud/building/UnitDisplay";
import "../../hud/control/ControlPanel";
import "../../hud/messages/EventsDisplay";
import "../../hud/performance/PerformanceOverlay";
import "../../hud/settings/SettingsModal";
import "../../hud/sidebars/GameLeftSidebar";
import "../../hud/sidebars/GameRightSidebar";
import "../../hud/sidebars/ReplayPanel";
import "../../hud/state/AlertFrame";
import "../../hud/state/AttacksDisplay";
import "../../hud/state/ImmunityTimer";
import "../../hud/state/SpawnTimer";
import "../../hud/tabs/MultiTabModal";
import "../../interaction/chat/ChatDisplay";
import "../../interaction/chat/ChatModal";
import "../../interaction/chat/EmojiTable";
import "../../interaction/player/PlayerInfoOverlay";
import "../../interaction/player/PlayerPanel";
import "../../hud/state/ConnectionStatusOverlay";

// Set on the class, so all win modals share this one function. The line runs once, when the module
// is first loaded. Whoever imports `joinLobby` or `matchPage` from here gets them only after the
// module has finished, so the function is in place before a match can start that way. A match
// started by another path would need this assignment first.
WinModal.purchasePattern = purchasePattern;

export { joinLobby } from "../../session/match/joinLobby";
export { matchPage } from "./matchPage";
