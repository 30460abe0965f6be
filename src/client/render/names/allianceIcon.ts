/** Where the hands begin in the icon, and how high they are, in percent of its height. */
const DRAWING_TOP = 20;
const DRAWING_HEIGHT = 80 * 0.78;

/** The attribute `dark-mode` tells for which mode the icon was made. */
export function createIconImage(src: string, darkMode: boolean): HTMLImageElement {
  const image = document.createElement("img");
  image.src = src;
  image.alt = "";
  image.setAttribute("dark-mode", String(darkMode));
  return image;
}

/** Two hands that fade from the top as the alliance runs out. `fraction` is the time left of it. */
export function createAllianceIcon(
  size: number,
  fraction: number,
  extensionRequested: boolean,
  darkMode: boolean,
): HTMLElement {
  const icon = document.createElement("div");
  icon.dataset.icon = "alliance";
  icon.setAttribute("dark-mode", String(darkMode));
  const remaining = document.createElement("div");
  remaining.className = "alliance-progress-overlay";
  remaining.append(createIconImage("/images/AllianceIcon.svg", darkMode));
  const question = createIconImage("/images/QuestionMarkIcon.svg", darkMode);
  question.className = "alliance-question-mark";
  icon.append(createIconImage("/images/AllianceIconFaded.svg", darkMode), remaining, question);
  updateAllianceIcon(icon, size, fraction, extensionRequested);
  return icon;
}

export function updateAllianceIcon(
  icon: HTMLElement,
  size: number,
  fraction: number,
  extensionRequested: boolean,
): void {
  const faded = DRAWING_TOP + (1 - fraction) * DRAWING_HEIGHT;
  icon.style.width = icon.style.height = `${size}px`;
  icon.style.setProperty("--faded", `${faded.toFixed(2)}%`);
  icon.toggleAttribute("data-extension-requested", extensionRequested);
}
