import { runInNewContext } from "node:vm";
import { afterEach, expect, test, vi } from "vitest";
import { openFakePage } from "../src/client/api/testing/fakePage";
import { openTestServer, restart } from "../src/server/testing/openTestServer";

afterEach(() => {
  vi.unstubAllGlobals();
});

/** Sends the page's requests to the real server, and keeps cookies as a browser does. */
function browseWith(cookies: Map<string, string>, origin: string) {
  // The real function must be kept before the global is replaced, or the replacement would call
  // itself.
  const send = fetch;
  vi.stubGlobal("fetch", async (path: string, request?: RequestInit) => {
    const headers = new Headers(request?.headers);
    headers.set("cookie", [...cookies].map((cookie) => cookie.join("=")).join("; "));
    const response = await send(new URL(path, origin), { ...request, headers });
    for (const cookie of response.headers.getSetCookie()) {
      // From "a=b; Path=/" this takes the name "a" and the value "b". The attributes are dropped,
      // so a cookie that the server empties stays in the map with an empty value.
      const [name, value] = cookie.split(";")[0].split("=");
      cookies.set(name, value);
    }
    return response;
  });
}

test("the page and the server agree on the signed-in player", async () => {
  const { folder, origin, backend, close } = await openTestServer({
    "index.html": "<head></head>",
  });
  const html = await (await fetch(origin)).text();
  // Runs the page's inline script in a context of its own. The added `globalThis` makes that
  // context's globals the result, from which the settings are read. The script must stand on one
  // line, because the dot does not match line breaks.
  const globals = runInNewContext(`${/<script>(.*)<\/script>/.exec(html)?.[1]}; globalThis`);
  openFakePage(globals.__RUNTIME_AUTH_CONFIG__, origin);
  const cookies = new Map<string, string>();
  browseWith(cookies, origin);
  // These modules are loaded here and not at the top, so that the settings and the replaced
  // `fetch` are in place before their code runs.
  const page = {
    ...(await import("../src/client/api/session/recovery")),
    ...(await import("../src/client/api/session/gameTokens")),
    ...(await import("../src/client/api/session/checkSignature")),
    ...(await import("../src/client/api/session/session")),
    ...(await import("../src/client/api/session/refresh")),
    ...(await import("../src/client/api/signIn/logout")),
    ...(await import("../src/client/api/services/userMe")),
  };

  expect(await page.recoverSession()).toMatchObject({ reason: "missing_refresh" });
  expect(await page.ensurePlaySession()).toEqual({ ok: true, guestTokenRenewed: true });
  expect(await page.checkSignature(await page.getGameJoinToken())).toBe("valid");

  const accountId = await backend.accounts.create("+989120000000");
  // Opens a session directly in the backend and hands its token to the page as a cookie, which
  // takes the place of a sign-in.
  cookies.set("duskward_refresh_token", await backend.sessions.open(accountId));
  expect(await page.recoverSession()).toMatchObject({ reason: "ok" });
  expect(await page.updateUserDisplayName("Red Fox")).toMatchObject({
    player: { displayName: "Red Fox" },
  });

  await close();
  expect(await page.refreshAuthOnce()).toMatchObject({ status: "temporary_failure" });
  // An unreachable server must not sign the player out: the account is still known after the
  // failed refresh.
  expect(await page.getAccountSession()).toMatchObject({ claims: { sub: accountId } });
  // The page keeps calling the old origin, so the server must return on the same port. The same
  // folder lets it recognise the session.
  await restart(folder, { port: Number(new URL(origin).port) });
  expect(await page.refreshAuthOnce()).toEqual({ status: "ok" });

  expect(await page.logout()).toBe(true);
  expect(await page.recoverSession()).toMatchObject({ reason: "missing_refresh" });
});
