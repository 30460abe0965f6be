import { defineConfig } from "vitest/config";

export default defineConfig({
  test: {
    include: ["{src,tests,tools}/**/*.test.ts"],
    testTimeout: 30_000,
    silent: "passed-only",
  },
});
