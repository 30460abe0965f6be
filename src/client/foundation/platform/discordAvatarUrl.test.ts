/*
 * Checks the paths of animated, still and default pictures, and that a malformed id gives no URL.
 */
import { expect, it } from "vitest";
import { discordAvatarUrl } from "./discordAvatarUrl";

it.each([
  [{ id: "42", avatar: "a_0f3c" }, "/avatars/42/a_0f3c.gif?size=64"],
  [{ id: "42", avatar: "0f3c" }, "/avatars/42/0f3c.png?size=64"],
  [{ id: "42", avatar: "0F3C", discriminator: "0007" }, "/embed/avatars/2.png"],
  [{ id: "../me", avatar: "0f3c" }, undefined],
])("finds the picture of %o", (user, path) => {
  // The capitals in "0F3C" lead to the default picture: 7 % 5 = 2. A null URL becomes undefined
  // through `?.`.
  const url = discordAvatarUrl(user);
  expect(url?.replace(/^https:\/\/[^/]+/, "")).toBe(path);
});
