/** How often the limit of an IP address fits into the limit of its network. */
const addressesPerNetwork = 4;

/**
 * The limits for something that an owner can use up. An owner is an account, by its id, or all guests
 * of an IP address. Some customers of internet providers have hundreds of IPv6 addresses, so these also
 * have a common limit. It is higher, so that one customer cannot use up what belongs to the neighbours.
 */
export function limitsOf(owner: string, max: number): { owner: string; max: number }[] {
  const network = networkOf(owner);
  const own = { owner, max };
  return network === owner ? [own] : [own, { owner: network, max: max * addressesPerNetwork }];
}

/** Whether a further one would exceed the limits, if these are the owners of all that there are. */
export function isLimitReached(owner: string, max: number, owners: readonly string[]): boolean {
  return limitsOf(owner, max).some((limit) => {
    const isCounted = (other: string) =>
      other === limit.owner || other.startsWith(`${limit.owner}:`);
    return owners.filter(isCounted).length >= limit.max;
  });
}

/**
 * The first 48 bits of an IPv6 address. `ipAddressOf` gives 56 bits, and so tells 256 parts of such a
 * network apart. An IPv4 address and the id of an account stay as they are.
 */
export function networkOf(owner: string): string {
  return owner.split(":", 3).join(":");
}

/** All IP addresses of a network, as `ipAddressOf` gives them. */
export function addressesOf(network: string): string[] {
  if (network.split(":").length !== 3) return [network];
  return Array.from({ length: 256 }, (_, part) => `${network}:${(part << 8).toString(16)}`);
}
