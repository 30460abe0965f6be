import { defineConfig } from "vitest/config";

export default defineConfig({
  test: {
    testTimeout: 30_000,
    hookTimeout: 30_000,
    // Stories keep several browsers busy, and tell of waits that no player would have.
    maxWorkers: "75%",
    silent: "passed-only",
    projects: [
      { extends: true, test: { name: "parts", include: ["{src,tools}/**/*.test.ts"] } },
      {
        extends: true,
        test: {
          name: "whole",
          include: ["tests/**/*.test.ts"],
          // A browser that a busy machine forgets for seconds says nothing about the game.
          retry: 1,
          globalSetup: "tests/buildPages.ts",
        },
      },
    ],
  },
});
