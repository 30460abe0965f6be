import { defineConfig } from "vitest/config";
import { BaseSequencer, type TestSpecification } from "vitest/node";

/** The longest, or one of them would go on alone when all others are done. */
const first = [
  "tests/serverStory",
  "tests/tutorial",
  "tests/pages/",
  // Keeps all cores busy, which is no time for the longest stories.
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
    testTimeout: 30_000,
    hookTimeout: 120_000,
    // Stories keep several browsers busy, and tell of waits that no player would have.
    maxWorkers: "75%",
    silent: "passed-only",
    // Node takes it for a leak when more than ten wait for one signal, as all of a match do.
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
          // Two matches in one process must not know of each other.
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
          // Only here: a browser that a busy machine forgets for seconds says nothing about the
          // game. Whatever else differs now and then has found something.
          retry: 2,
          globalSetup: "tests/buildPages.ts",
        },
      },
    ],
  },
});
