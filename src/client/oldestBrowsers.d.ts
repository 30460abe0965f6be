// What the type library of the oldest browsers leaves out, though they have it.

interface TextEncoder {
  encode(text?: string): Uint8Array<ArrayBuffer>;
}

interface Permissions {
  query(permission: { name: "microphone" }): Promise<PermissionStatus>;
}

/** In the desktop shell alone, and in tests. */
declare var process:
  | {
      type?: string;
      versions: Partial<Record<string, string>>;
      env?: Partial<Record<string, string>>;
    }
  | undefined;
