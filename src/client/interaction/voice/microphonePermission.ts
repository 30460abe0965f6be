import { phonePlugin, type VoicePermissions } from "../../foundation/page/phoneBridge";

/** The browser's permissions, with the same methods as the plugin of the phone app. */
const browserPermissions: VoicePermissions = {
  async requestMicrophone() {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
    for (const track of stream.getTracks()) track.stop();
    return { granted: true };
  },
  async checkMicrophone() {
    const { state } = await navigator.permissions.query({ name: "microphone" });
    return { granted: state === "granted" };
  },
};

/** The browser or phone may show a question to the player. */
export function requestMicrophonePermission(): Promise<boolean> {
  return isGranted("requestMicrophone");
}

export function checkMicrophonePermission(): Promise<boolean> {
  return isGranted("checkMicrophone");
}

async function isGranted(method: keyof VoicePermissions): Promise<boolean> {
  const permissions = phonePlugin("VoicePermissions") ?? browserPermissions;
  try {
    const { granted } = await permissions[method]();
    return granted === true;
  } catch {
    return false;
  }
}
