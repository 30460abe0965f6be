import { phonePlugin, type VoicePermissions } from "../../foundation/page/phoneBridge";

/** What a browser offers in the place of the phone's own plugin. */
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

/** May ask the player. */
export function requestMicrophonePermission(): Promise<boolean> {
  return isGranted("requestMicrophone");
}

export function checkMicrophonePermission(): Promise<boolean> {
  return isGranted("checkMicrophone");
}

async function isGranted(question: keyof VoicePermissions): Promise<boolean> {
  const permissions = phonePlugin("VoicePermissions") ?? browserPermissions;
  try {
    const { granted } = await permissions[question]();
    return granted === true;
  } catch {
    return false;
  }
}
