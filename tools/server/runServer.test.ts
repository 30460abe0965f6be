/*
 * Checks that a start with a damaged data file fails with an `InputError` that names the folder.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { InputError } from "../commandLine";
import { runServer, settingsFrom } from "./runServer";

test.each(["quellmark.db", "server.lock"])(
  "a damaged %s is named with its folder",
  async (file) => {
    const folder = mkdtempSync(join(tmpdir(), "quellmark-"));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    // SQLite takes an empty file for a new database, so the file needs content that is no valid
    // header.
    writeFileSync(join(folder, file), "damaged".repeat(1000));
    // If the start succeeded, this would be the server, and the next check would fail.
    const error = await runServer(settingsFrom({ DATA_FOLDER: folder })).catch((error) => error);
    expect(error).toBeInstanceOf(InputError);
    expect(error.message).toContain(folder);
  },
);
