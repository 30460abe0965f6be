/*
 * Collects facts about the browser, the graphics and the battery in one plain object. The graphics
 * are probed synchronously on the given canvas, then the battery is awaited, and the promise
 * resolves with both results. Where the browser withholds the GPU names or the battery, that part
 * becomes `{ unavailable: true }`, so the rest of the report is still usable.
 */
import { platformInfo } from "../foundation/platform/platformInfo";

type WebGL = WebGLRenderingContext | WebGL2RenderingContext;
type Unavailable = { unavailable: true };

interface WebGLFacts {
  type: "WebGL2" | "WebGL1";
  antialias: boolean;
  maxTextureSize: number;
  shaderHighp: boolean;
  gpu: { vendor: string; renderer: string; software: boolean } | Unavailable;
}

/** The browser, its graphics and the battery. Players copy this object into error reports. */
export interface DeviceDiagnostics {
  browser: { engine: string; platform: string; os: string; dpr: number };
  rendering: WebGLFacts | { type: "Canvas2D" };
  power: { charging: boolean; level: string } | Unavailable;
}

declare global {
  interface Navigator {
    readonly userAgentData?: { platform?: string; brands?: { brand: string }[] };
    getBattery?(): Promise<{ charging: boolean; level: number }>;
  }
}

/** The canvas cannot be used for anything else afterwards. */
export async function collectRendererDiagnostics(
  canvas: HTMLCanvasElement,
): Promise<DeviceDiagnostics> {
  const { userAgent, userAgentData, platform } = navigator;
  // Without brands this is undefined, and for an empty list it is "". The `||` below replaces both
  // with the user agent.
  const brands = userAgentData?.brands?.map(({ brand }) => brand).join(", ");
  return {
    browser: {
      engine: brands || userAgent,
      platform,
      os: platformInfo.os,
      dpr: devicePixelRatio,
    },
    rendering: inspectRendering(canvas),
    power: await inspectPower(),
  };
}

function inspectRendering(canvas: HTMLCanvasElement): DeviceDiagnostics["rendering"] {
  const webgl2 = canvas.getContext("webgl2", { antialias: true });
  // A canvas that has handed out one kind of context returns null for another, so WebGL 1 is
  // requested only after WebGL 2 has failed.
  const gl: WebGL | null = webgl2 ?? canvas.getContext("webgl", { antialias: true });
  if (!gl) return { type: "Canvas2D" };
  // A precision of 0 means that fragment shaders do not support highp floats.
  const precision = gl.getShaderPrecisionFormat(gl.FRAGMENT_SHADER, gl.HIGH_FLOAT);
  return {
    type: webgl2 ? "WebGL2" : "WebGL1",
    antialias: gl.getContextAttributes()?.antialias ?? false,
    maxTextureSize: gl.getParameter(gl.MAX_TEXTURE_SIZE),
    shaderHighp: (precision?.precision ?? 0) > 0,
    gpu: inspectGpu(gl),
  };
}

function inspectGpu(gl: WebGL): WebGLFacts["gpu"] {
  const names = gl.getExtension("WEBGL_debug_renderer_info");
  if (!names) return { unavailable: true };
  const renderer = String(gl.getParameter(names.UNMASKED_RENDERER_WEBGL));
  return {
    vendor: String(gl.getParameter(names.UNMASKED_VENDOR_WEBGL)),
    renderer,
    software: /swiftshader|llvmpipe|software/i.test(renderer),
  };
}

async function inspectPower(): Promise<DeviceDiagnostics["power"]> {
  try {
    // Browsers without this method give undefined here, while a refused request rejects and ends
    // in the catch block.
    const battery = await navigator.getBattery?.();
    if (!battery) return { unavailable: true };
    // The level is a fraction from 0 to 1, so 0.256 becomes "26%".
    return { charging: battery.charging, level: `${Math.round(battery.level * 100)}%` };
  } catch {
    return { unavailable: true };
  }
}
