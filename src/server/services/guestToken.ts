import { z } from "zod";
import { UuidSchema } from "../../protocol/fieldSchemas";
import type { Services } from "../http/openServices";
import { originOf } from "../http/sender";
import type { Backend } from "./Backend";

const body = z.object({ persistentId: UuidSchema });
const config = { rateLimit: { max: 600 } };

export function addGuestToken(services: Services, { accounts, tokens, settings }: Backend): void {
  services.post("/auth/guest/token", { schema: { body }, config }, async (request) => {
    const id = request.body.persistentId.toLowerCase();
    // Opponents see the id of an account. It must not let them in under that name.
    const guestId = (await accounts.find(id)) ? tokens.guestIdOf(id) : id;
    return { jwt: await tokens.mint(guestId, "guest", originOf(request.raw, settings)) };
  });
}
