import { execFileSync } from "node:child_process";
import { chownSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { onTestFinished } from "vitest";
import { findOnPath } from "../programs";

/** Debian has a folder for each version, outside of PATH. */
const versions = [18, 17, 16, 15, 14, 13];
const names = ["pg_ctl", ...versions.map((version) => `../lib/postgresql/${version}/bin/pg_ctl`)];

/** The path of `pg_ctl`. Null if PostgreSQL is not installed. */
export const postgresControl = findOnPath(names);

/** Starts a PostgreSQL server, and deletes it when the test has finished. */
export function startPostgres(): { url: string; restart(): void } {
  const folder = mkdtempSync(join(tmpdir(), "quellmark-"));
  // PostgreSQL refuses to run as root. 65534 is the user "nobody".
  const user = process.getuid?.() === 0 ? { uid: 65534, gid: 65534 } : undefined;
  if (user) chownSync(folder, user.uid, user.gid);
  const control = (...args: string[]) =>
    execFileSync(postgresControl ?? "", ["-s", "-w", "-D", join(folder, "data"), ...args], {
      ...user,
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
