/** The browser doesn't scroll or zoom the canvas by touch, because the map does so itself. */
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
