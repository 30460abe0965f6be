import { randomUUID } from "node:crypto";
import { z } from "zod";
import { UuidSchema } from "../../protocol/fieldSchemas";
import { limited } from "../http/limited";
import type { Router } from "../http/Router";
import { json } from "../http/reply";
import type { Backend } from "./Backend";

const GuestTokenRequestSchema = z.object({ persistentId: UuidSchema });

export function addGuestToken(router: Router, { accounts, tokens }: Backend): void {
  router.on(
    "POST",
    "/auth/guest/token",
    limited(600, async (request) => {
      const { persistentId } = await request.json(GuestTokenRequestSchema);
      const id = persistentId.toLowerCase();
      // Opponents see the id of an account. It must not let them in under that name.
      const guestId = accounts.find(id) ? randomUUID() : id;
      return json({ jwt: await tokens.mint(guestId, "guest", request.origin) });
    }),
  );
}
