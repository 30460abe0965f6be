/**
 * How often one line may ask in a minute. Whole towns share it, and nobody may use up in a moment
 * what the neighbours need to come in.
 */
export const lineLimit = { rateLimit: { max: 6000 } };
