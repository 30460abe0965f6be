/*
 * Tests the simulation's own powers, exponentials and angles against exact products, against the
 * engine's `Math` functions and against other script engines. The comparison with `Math` allows
 * small errors, while the one between engines demands an equal checksum. That last test runs only
 * where the shells are installed.
 */
import { execFileSync } from "node:child_process";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { build } from "vite";
import { describe, expect, test } from "vitest";
import { atan2, exp, pow } from "./exactMath";
import { exactMathChecksum } from "./exactMathChecksum";
import { SeededRandom } from "./SeededRandom";

test("powers of whole numbers are exact", () => {
  const wrong: string[] = [];
  for (let base = 2; base < 1000; base++) {
    let power = base;
    // Products up to this limit are exact, so repeated multiplication is a reliable reference. For
    // base 2, the last exponent checked is 52, because 2^53 is above the limit.
    for (let exponent = 1; power <= Number.MAX_SAFE_INTEGER; exponent++) {
      if (pow(base, exponent) !== power) wrong.push(`${base}^${exponent}`);
      power *= base;
    }
  }
  expect(wrong).toEqual([]);
});

test.each<[string, (a: number, b: number) => number, (a: number, b: number) => number, number[][]]>(
  [
    [
      "powers",
      pow,
      Math.pow,
      [
        [2.5, 0],
        [7, 1],
        [4, 0.5],
        [0, 0.6],
        [0, -1],
        [-8, 3],
        [-8, 0.5],
      ],
    ],
    [
      "extreme powers",
      pow,
      Math.pow,
      [
        [2, -1074],
        [2, 1024],
        [10, -400],
        [Number.NaN, 2.5],
      ],
    ],
    ["exponentials", exp, Math.exp, [[0], [1], [800], [-800]]],
    [
      "angles",
      atan2,
      Math.atan2,
      [
        [0, 5],
        [0, -5],
        [5, 0],
        [-5, 0],
        [3, 3],
        [0, 0],
      ],
    ],
  ],
)("%s have the expected values in special cases", (_, ours, reference, cases) => {
  // The inputs are part of both lists, so a failure shows which case it was. `toEqual` accepts NaN
  // as equal to NaN. For `exp`, b is undefined and ignored.
  for (const [a, b] of cases) expect([a, b, ours(a, b)]).toEqual([a, b, reference(a, b)]);
});

test("results differ from those of the engine in the last bits only", () => {
  const random = new SeededRandom(3);
  const error = (ours: number, theirs: number) => Math.abs(ours - theirs) / Math.abs(theirs);
  let worst = 0;
  for (let i = 0; i < 20_000; i++) {
    // The base is between e^-90 and e^90 and the exponent between -7 and 7, so powers stay within
    // e^-630 and e^630 and neither overflow nor reach zero.
    const base = Math.exp(random.nextFloat(-90, 90));
    const exponent = random.nextFloat(-7, 7);
    const x = random.nextFloat(-700, 700);
    // dy is at least 1, so the angle is never 0 and the relative error never divides by zero.
    const [dy, dx] = [random.nextInt(1, 101), random.nextInt(-100, 101)];
    worst = Math.max(
      worst,
      error(pow(base, exponent), base ** exponent),
      error(exp(x), Math.exp(x)),
      error(atan2(dy, dx), Math.atan2(dy, dx)),
    );
  }
  expect(worst).toBeLessThan(3 * Number.EPSILON);
});

// The command-line shells of two other script engines. The Debian packages are libmozjs-102-dev
// and libjavascriptcoregtk-4.0-bin.
describe.each(["js102", "jsc"])("%s", (shell) => {
  test.skipIf(!isInstalled(shell))("gives the same bits as Node", async () => {
    const folder = mkdtempSync(join(tmpdir(), "exact-math-"));
    try {
      const entry = join(folder, "entry.js");
      const checksum = join(import.meta.dirname, "exactMathChecksum.ts");
      // `JSON.stringify` quotes the path and escapes characters such as backslashes. `print` is a
      // function of the shells, not of Node.
      writeFileSync(
        entry,
        `import { exactMathChecksum } from ${JSON.stringify(checksum)}; print(exactMathChecksum());`,
      );
      // Bundles the TypeScript modules into one plain script, since the shell is given a single
      // file. The project's own Vite configuration is not loaded.
      await build({
        configFile: false,
        logLevel: "error",
        build: {
          outDir: join(folder, "out"),
          lib: { entry, formats: ["iife"], name: "checksum", fileName: () => "program.js" },
        },
      });
      const output = execFileSync(shell, [join(folder, "out", "program.js")], { encoding: "utf8" });
      expect(output.trim()).toBe(exactMathChecksum());
    } finally {
      // Runs after a failure too, so no temporary folder is left behind.
      rmSync(folder, { recursive: true });
    }
  });
});

function isInstalled(shell: string): boolean {
  try {
    // Throws if the program is missing or exits with an error. Both count as not installed.
    execFileSync(shell, ["-e", "0"], { stdio: "ignore" });
    return true;
  } catch {
    return false;
  }
}
