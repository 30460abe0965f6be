import { expect, it } from "vitest";
import { describeInBrowser } from "./browser";

describeInBrowser("the browser's store of maps", "tests/pages/mapStore.html", ({ openPage }) => {
  it("gives out only whole maps of this build", async () => {
    const page = await openPage("");
    const results = await page.locator("output:not(:empty)").textContent();
    expect(JSON.parse(results ?? "")).toEqual({
      "a bad body is not kept": "115,111,114,114,121 after manifest,map",
      "a good one is": "1,2,3,4 after map",
      "so that nobody is asked again": "1,2,3,4 after ",
      "what was cut short in the store is fetched again": "1,2,3,4 after map",
      "the files are there": true,
      "others are not": false,
      "another build has its own maps": "1,2,3,4 after manifest,map",
      "and throws away the old ones": null,
      "files written at once are all there": true,
      "maps under work are always fetched": ["1,2,3,4 after map", "1,2,3,4 after map"],
      "nothing is left after clearing": false,
    });
  });
});
