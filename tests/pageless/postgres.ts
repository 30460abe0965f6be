import { execFileSync } from "node:child_process";
import { chownSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { onTestFinished } from "vitest";
import { findOnPath } from "../programs";

/** Debian keeps it beside the path. */
const versions = [18, 17, 16, 15, 14, 13];
const names = ["pg_ctl", ...versions.map((version) => `../lib/postgresql/${version}/bin/pg_ctl`)];

/** Null where the machine has no PostgreSQL. */
export const postgresControl = findOnPath(names);

/** A PostgreSQL of the test's own. */
export function startPostgres(): { url: string; restart(): void } {
  const folder = mkdtempSync(join(tmpdir(), "quellmark-"));
  // It refuses to run as an administrator.
  const nobody = process.getuid?.() === 0 ? { uid: 65534, gid: 65534 } : undefined;
  if (nobody) chownSync(folder, nobody.uid, nobody.gid);
  const control = (...words: string[]) =>
    execFileSync(postgresControl ?? "", ["-s", "-w", "-D", join(folder, "data"), ...words], {
      ...nobody,
      cwd: folder,
      stdio: "ignore",
    });
  control("initdb", "-o", "-A trust -U quellmark");
  control("start", "-o", `-F -h "" -k ${folder}`);
  onTestFinished(() => {
    control("stop", "-m", "immediate");
    rmSync(folder, { recursive: true });
  });
  return {
    url: `postgres://quellmark@/postgres?host=${folder}`,
    restart: () => control("restart", "-m", "immediate"),
  };
}
