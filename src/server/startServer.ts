import { once } from "node:events";
import { mkdirSync } from "node:fs";
import { createServer, type Server } from "node:http";
import { Accounts } from "./accounts/Accounts";
import { openDatabase } from "./accounts/openDatabase";
import { Sessions } from "./accounts/Sessions";
import { Tokens } from "./accounts/Tokens";
import { Refusal } from "./http/Refusal";
import { Router } from "./http/Router";
import { refusalReply } from "./http/reply";
import { ServiceRequest } from "./http/ServiceRequest";
import { sendReply } from "./http/sendReply";
import type { Backend } from "./services/Backend";
import { addEnvironment } from "./services/environment";
import { addGuestToken } from "./services/guestToken";
import { addKeySet } from "./services/keySet";
import { addLogout } from "./services/logout";
import { addRefresh } from "./services/refresh";
import { addUserMe } from "./services/userMe";
import type { Settings } from "./settings";
import { answerSite, type Site } from "./site/answerSite";
import { Environment } from "./site/Environment";

const services = [addEnvironment, addKeySet, addGuestToken, addRefresh, addLogout, addUserMe];

/** Gives the server once it can be reached. */
export async function startServer(settings: Settings): Promise<Server> {
  mkdirSync(settings.dataFolder, { recursive: true, mode: 0o700 });
  const environment = new Environment(settings);
  const tokens = await Tokens.open(settings.dataFolder, environment.audience);
  const database = openDatabase(settings.dataFolder);
  const backend: Backend = {
    environment,
    tokens,
    accounts: new Accounts(database),
    sessions: new Sessions(database),
  };
  const router = new Router();
  for (const addService of services) addService(router, backend);

  const server = serve(settings, {
    router,
    folders: settings.siteFolders,
    pageScript: environment.pageScript(),
  });
  server.on("close", () => database.close());
  server.listen(settings.port, settings.host);
  await once(server, "listening");
  return server;
}

function serve(settings: Settings, site: Site): Server {
  return createServer({ requestTimeout: 30_000 }, async (message, response) => {
    const request = new ServiceRequest(message, settings);
    const reply = await answerSite(request, site).catch((error: unknown) => {
      if (error instanceof Refusal) return refusalReply(error);
      console.error(`${request.method} ${request.path} failed:`, error);
      return refusalReply(new Refusal(500, "internal_error", "Something went wrong here."));
    });
    // Whoever leaves in the middle needs no answer.
    await sendReply(request, reply, response).catch(() => response.destroy());
  });
}
