// The elements that the home screen is made of. Each registers its tag when it is imported.
// What only some players open belongs into `pages.ts`, what only a match shows into
// `matchElements.ts`.
import "./chrome/DesktopNavBar";
import "./chrome/MainLayout";
import "./chrome/MobileNavBar";
import "./chrome/PageFooter";
import "./install/OrientationRotateOverlay";
import "../competitive/announcements/OfficialChannelLinks";
import "../hud/messages/HeadsUpMessage";
import "../hud/state/GameStartingModal";
import "../i18n/LangSelector";
import "./home/PlayPage";
