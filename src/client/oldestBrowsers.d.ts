// Features of the oldest supported browsers that are missing in their type library.

interface TextEncoder {
  encode(text?: string): Uint8Array<ArrayBuffer>;
}

interface Permissions {
  query(permission: { name: "microphone" }): Promise<PermissionStatus>;
}

/** Exists only in the desktop app and in tests. */
declare var process:
  | {
      type?: string;
      versions: Partial<Record<string, string>>;
      env?: Partial<Record<string, string>>;
    }
  | undefined;
