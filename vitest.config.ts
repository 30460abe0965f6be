import { defineConfig } from "vitest/config";
import { BaseSequencer, type TestSpecification } from "vitest/node";

/** Long test files start first. Otherwise the last one would run alone at the end. */
const first = [
  "tests/serverStory",
  "tests/tutorial",
  "tests/pages/",
  // Uses all cores, so it must not run beside the long tests above.
  "tests/pageless/engines",
  "tests/",
  "src/server/",
];

class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const place = ({ moduleId }: TestSpecification) => {
      const found = first.findIndex((path) => moduleId.includes(`/${path}`));
      return found < 0 ? first.length : found;
    };
    return (await super.sort(files)).sort((a, b) => place(a) - place(b));
  }
}

export default defineConfig({
  test: {
    // Long enough for a busy machine. A test that hangs is found all the same.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    // Some tests use several browsers, which would be too slow if all cores were busy.
    maxWorkers: "75%",
    silent: "passed-only",
    // Node warns of more than ten listeners on one signal, but all parts of a match use the same one.
    execArgv: ["--disable-warning=MaxListenersExceededWarning"],
    sequence: { sequencer: LongestFirst },
    benchmark: { include: [] },
    projects: [
      {
        extends: true,
        test: {
          name: "parts",
          include: ["{src/{client,server},tools}/**/*.test.ts"],
        },
      },
      {
        extends: true,
        test: {
          name: "match",
          include: ["src/{protocol,simulation}/**/*.test.ts"],
          // Without isolation, the tests also show if two matches in one process affect each other.
          isolate: false,
          benchmark: { include: ["src/simulation/**/*.bench.ts"] },
        },
      },
      {
        extends: true,
        test: {
          name: "pageless",
          include: ["tests/pageless/*.test.ts"],
          testTimeout: 240_000,
        },
      },
      {
        extends: true,
        test: {
          name: "pages",
          include: ["tests/*.test.ts", "tests/pages/*.test.ts"],
          testTimeout: 240_000,
          expect: { poll: { timeout: 20_000 } },
          // Only for tests in browsers, which can fail on a busy machine. Any other test that fails
          // now and then has found a fault.
          retry: 2,
          globalSetup: "tests/buildPages.ts",
        },
      },
    ],
  },
});
