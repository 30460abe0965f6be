/*
 * Plays the part of the payment providers when a test shop is set up. For a recorded payment, a
 * page shows goods and price, and its buttons settle the payment and lead back to the game. For a
 * phone shop, the same page offers a coin pack, and the buttons answer with data as the shop's app
 * would. Both flows share testPage, whose forms post to the page's own path followed by "pay" or
 * "decline".
 */
import { z } from "zod";
import { HttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import { originOf } from "../../http/sender";
import { findCoinPack } from "../../payments/coinPacks";
import { returnPath } from "../../payments/returnPath";
import type { Backend } from "../Backend";

const params = z.object({ id: z.string(), answer: z.enum(["pay", "decline"]) });
const idOnly = params.pick({ id: true });
const html = "text/html; charset=utf-8";

/** On a developer's machine, these pages replace all payment providers. No money moves. */
export function addTestPayments(services: Services, backend: Backend): void {
  const { loginTokens, paymentProviders, payments, settings } = backend;
  const { testShop } = paymentProviders;
  // Without a test shop none of these routes is registered, so no request can settle a payment
  // through them.
  if (!testShop) return;

  services.get("/payments/test/:id", { schema: { params: idOnly } }, async ({ params }, reply) => {
    const { price, coins, flare } = foundOrRefused(await payments.find(params.id));
    // A payment for a skin shows its flare, and one for coins shows the amount, such as "500
    // coins".
    const goods = flare ?? `${coins} coins`;
    return reply.type(html).send(testPage(goods, price, `/payments/test/${params.id}`));
  });

  services.post("/payments/test/:id/:answer", { schema: { params } }, async (request, reply) => {
    const { id, answer } = request.params;
    const payment = foundOrRefused(await payments.settle(id, answer === "pay" ? "paid" : "failed"));
    const { accountId, flare, isElsewhere, status } = payment;
    // A login token is made only for a paid skin whose checkout began on another origin. Coin
    // packs have no flare and declined payments are not paid, so neither gets one.
    const token =
      flare && isElsewhere && status === "paid" ? await loginTokens.create(accountId) : undefined;
    // Status 303 makes the browser load the target with GET, so reloading that page does not post
    // the answer again.
    return reply.redirect(originOf(request.raw, settings) + returnPath(payment, token), 303);
  });

  const pack = (id: string) => foundOrRefused(findCoinPack(id));
  services.get("/payments/test-shop/:id", { schema: { params: idOnly } }, ({ params }, reply) => {
    const { coins, amountRial } = pack(params.id);
    const path = `/payments/test-shop/${params.id}`;
    return reply.type(html).send(testPage(`${coins} coins`, `${amountRial} IRR`, path));
  });

  /** Answers like the shop's app on a phone. */
  services.post("/payments/test-shop/:id/:answer", { schema: { params } }, ({ params }) => {
    const productId = pack(params.id).id;
    // Leaves before the sale, so a declined purchase produces no token.
    if (params.answer === "decline") return { code: "canceled" };
    return { productId, purchaseToken: testShop.sell(productId) };
  });
}

/**
 * Turns undefined into a 404 and hands back everything else with the undefined removed from its
 * type.
 */
function foundOrRefused<Thing>(thing: Thing | undefined): Thing {
  if (thing === undefined) throw new HttpError(404, "not_found", "There is no such payment.");
  return thing;
}

/**
 * Each button is a form of its own, because the answer is part of the path and not a field. The
 * path holds an id from the request, so it is escaped like the goods and the price.
 */
function testPage(goods: string, price: string, path: string): string {
  const button = (answer: string, label: string) =>
    `<form method="post" action="${escapeHtml(`${path}/${answer}`)}"><button>${label}</button></form>`;
  return `<!doctype html><html lang="en"><meta name="viewport" content="width=device-width">
<title>Test payment</title>
<style>body{font:1.2rem system-ui;text-align:center;margin:15vh 1rem}button{font:inherit;margin:.5rem;padding:.6rem 2rem}</style>
<h1>Test payment</h1><p>${escapeHtml(goods)} for ${escapeHtml(price)}. No money moves.</p>
${button("pay", "Pay")}${button("decline", "Decline")}</html>`;
}

/**
 * Replaces each sign by its character number, so "<" becomes "&#60;". A single pass also covers
 * "&" without escaping its own output again. Single quotes stay, so attributes must be written in
 * double quotes.
 */
function escapeHtml(text: string): string {
  return text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);
}
