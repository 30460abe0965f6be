import { defineConfig } from "vitest/config";

export default defineConfig({
  test: {
    testTimeout: 30_000,
    silent: "passed-only",
    projects: [
      { extends: true, test: { name: "parts", include: ["{src,tools}/**/*.test.ts"] } },
      {
        extends: true,
        test: {
          name: "whole",
          include: ["tests/**/*.test.ts"],
          globalSetup: "tests/buildPages.ts",
        },
      },
    ],
  },
});
