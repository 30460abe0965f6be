// The panels of a match. They load together, when a match is near or the page is idle.
import "../session/overlay/ConnectionStatusOverlay";
