// The elements of the home screen. Each registers its tag when it is imported. Pages that only
// some players open belong in `pages.ts`, and elements of a match in `matchElements.ts`.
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
