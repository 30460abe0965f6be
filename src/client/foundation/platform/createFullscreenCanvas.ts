/** Covers the window. The map handles touches itself, so the browser must not. */
export function createFullscreenCanvas(): HTMLCanvasElement {
  const canvas = document.createElement("canvas");
  Object.assign(canvas.style, {
    position: "fixed",
    left: "0",
    top: "0",
    width: "100%",
    height: "100%",
    touchAction: "none",
  });
  return canvas;
}
