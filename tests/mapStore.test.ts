/*
 * Opens a page that tries out the store by itself and reports everything in one JSON object, which
 * is then compared as a whole.
 */
import { expect, it } from "vitest";
import { describeInBrowser } from "./browser";

describeInBrowser("the browser's store of maps", "tests/pages/mapStore.html", ({ openPage }) => {
  it("returns only complete maps of the current build", async () => {
    const page = await openPage("");
    // The locator matches only an output with content, so this line waits until the page has
    // written its report.
    const results = await page.locator("output:not(:empty)").textContent();
    // In the texts, the content of the file stands before "after" and the requested files behind
    // it. Nothing behind it means that no request was made.
    expect(JSON.parse(results ?? "")).toEqual({
      "does not store an invalid file": "115,111,114,114,121 after manifest,map",
      "stores a valid file": "1,2,3,4 after map",
      "loads a stored file without a request": "1,2,3,4 after ",
      "fetches a truncated file again": "1,2,3,4 after map",
      "has the stored files": true,
      "does not have other files": false,
      "fetches the maps again for another build": "1,2,3,4 after manifest,map",
      "deletes the maps of the old build": null,
      "keeps files that are written at the same time": true,
      "always fetches the maps of a development build": ["1,2,3,4 after map", "1,2,3,4 after map"],
      "has no files after clearing": false,
    });
  });
});
