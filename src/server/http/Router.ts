import { decodePath } from "./decodePath";
import type { Reply } from "./reply";
import type { ServiceRequest } from "./ServiceRequest";

export type Handler = (
  request: ServiceRequest,
  params: Readonly<Record<string, string>>,
) => Reply | Promise<Reply>;

interface Route {
  method: string;
  pattern: RegExp;
  handler: Handler;
}

/** Where every service says what it answers. */
export class Router {
  private readonly routes: Route[] = [];

  /** A part of the path like `:id` stands for anything up to the next slash. */
  on(method: "GET" | "POST" | "PUT" | "PATCH" | "DELETE", path: string, handler: Handler): void {
    const pattern = path.replaceAll(".", "\\.").replace(/:(\w+)/g, "(?<$1>[^/]+)");
    this.routes.push({ method, pattern: new RegExp(`^${pattern}$`), handler });
  }

  /** Undefined when no service answers to the path. */
  async answer(request: ServiceRequest, path: string): Promise<Reply | undefined> {
    const method = request.method === "HEAD" ? "GET" : request.method;
    for (const route of this.routes) {
      const match = route.method === method && route.pattern.exec(path);
      if (!match) continue;
      const params = Object.entries(match.groups ?? {});
      const decoded = params.map(([name, value]) => [name, decodePath(value)]);
      return route.handler(request, Object.fromEntries(decoded));
    }
    return undefined;
  }
}
