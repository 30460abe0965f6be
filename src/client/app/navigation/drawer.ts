import { platformInfo } from "../../foundation/platform/platformInfo";

declare global {
  /** Opens or closes the menu of narrow windows. The page brings it along, to work without us. */
  var __toggleSidebar: ((event?: Event) => void) | undefined;
}

const drawer = () => document.getElementById("sidebar-menu");
const goesElsewhere = "a, button, [role='menuitem'], .nav-menu-item";

export function isSidebarMenuOpen(): boolean {
  return drawer()?.classList.contains("open") === true;
}

export function closeSidebarMenu(): void {
  if (isSidebarMenuOpen()) globalThis.__toggleSidebar?.();
}

/** On a phone the menu would cover whatever was chosen in it. */
export function installSidebarToggle(): void {
  drawer()?.addEventListener("click", ({ target }) => {
    const isChoice = target instanceof Element && target.closest(goesElsewhere);
    if (platformInfo.isMobileWidth && isChoice) closeSidebarMenu();
  });
}
