import { platformInfo } from "../../foundation/platform/platformInfo";

declare global {
  /** Opens or closes the menu of narrow windows. A script in `index.html` defines it. */
  var __toggleSidebar: ((event?: Event) => void) | undefined;
}

const drawer = () => document.getElementById("sidebar-menu");
const menuChoice = "a, button, [role='menuitem'], .nav-menu-item";

export function isSidebarMenuOpen(): boolean {
  return drawer()?.classList.contains("open") === true;
}

export function closeSidebarMenu(): void {
  if (isSidebarMenuOpen()) globalThis.__toggleSidebar?.();
}

/** Closes the menu after a choice on a phone, where it would cover the chosen page. */
export function installSidebarToggle(): void {
  drawer()?.addEventListener("click", ({ target }) => {
    const isChoice = target instanceof Element && target.closest(menuChoice);
    if (platformInfo.isMobileWidth && isChoice) closeSidebarMenu();
  });
}
