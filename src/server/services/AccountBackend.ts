/*
 * Builds the parts of the backend for sign-in, purchases and profiles, and returns them as one
 * object. What they have in common, such as the database, is opened by the caller and passed in.
 * Opening is asynchronous because the sign-in codes have to be awaited; the other parts are
 * constructed directly.
 */
import { FormerGuests } from "../accounts/FormerGuests";
import { Invitations } from "../accounts/Invitations";
import { LoginTokens } from "../accounts/LoginTokens";
import { SignInCodes } from "../accounts/SignInCodes";
import type { Tokens } from "../accounts/Tokens";
import type { Archive } from "../archive/Archive";
import type { Database } from "../data/openDatabase";
import type { Log } from "../Log";
import { Payments } from "../payments/Payments";
import { openPaymentProviders, type PaymentProviders } from "../payments/providers";
import { Careers } from "../profiles/Careers";
import { FeaturedLooks } from "../profiles/FeaturedLooks";
import { SoloWins } from "../profiles/SoloWins";
import type { Replays } from "../replay/Replays";
import type { Settings } from "../settings";
import { Shop } from "../shop/Shop";
import type { Wardrobe } from "../shop/Wardrobe";

/** The part of the backend for sign-in, purchases and profiles. */
export interface AccountBackend {
  codes: SignInCodes;
  loginTokens: LoginTokens;
  formerGuests: FormerGuests;
  invitations: Invitations;
  shop: Shop;
  payments: Payments;
  paymentProviders: PaymentProviders;
  careers: Careers;
  /**
   * The archive route claims a win here only after the archive has reported the record as new.
   */
  soloWins: SoloWins;
  featuredLooks: FeaturedLooks;
}

interface Dependencies {
  settings: Settings;
  log: Log;
  database: Database;
  tokens: Tokens;
  wardrobe: Wardrobe;
  archive: Archive;
  /**
   * Used for the solo wins only, and not handed on in the result.
   */
  replays: Replays;
}

/**
 * Rejects if the sign-in codes cannot be opened; the parts listed after them are then not
 * constructed.
 */
export async function openAccountBackend(dependencies: Dependencies): Promise<AccountBackend> {
  const { settings, log, database, tokens, wardrobe, archive, replays } = dependencies;
  // Created ahead of the others because `Careers` needs it too: both the caller and the careers
  // get this one instance.
  const formerGuests = new FormerGuests(database, tokens);
  return {
    codes: await SignInCodes.open(database),
    loginTokens: new LoginTokens(database),
    formerGuests,
    invitations: new Invitations(database),
    shop: new Shop(database, wardrobe),
    payments: new Payments(database),
    paymentProviders: openPaymentProviders(settings),
    careers: new Careers(database, formerGuests),
    soloWins: new SoloWins(database, archive, replays, log),
    featuredLooks: new FeaturedLooks(database, wardrobe),
  };
}
