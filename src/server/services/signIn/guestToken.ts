import { z } from "zod";
import { UuidSchema } from "../../../protocol/fieldSchemas";
import type { Services } from "../../http/openServices";
import { originOf } from "../../http/sender";
import type { Backend } from "../Backend";

const body = z.object({ persistentId: UuidSchema });

export function addGuestToken(services: Services, backend: Backend): void {
  const { accounts, formerGuests, tokens, settings } = backend;
  services.post("/auth/guest/token", { schema: { body } }, async (request) => {
    // The same UUID can be written in either case. Lower case keeps it one player and lets the
    // lookups below match.
    let guestId = request.body.persistentId.toLowerCase();
    // The id of an account must not be enough to play as its owner.
    if ((await accounts.find(guestId)) || (await formerGuests.includes(guestId))) {
      guestId = await formerGuests.standInOf(guestId);
    }
    return { jwt: await tokens.mint(guestId, "guest", originOf(request.raw, settings)) };
  });
}
