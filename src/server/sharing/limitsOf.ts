/** How many times as high as the limit of one IP address the limit of its whole network is. */
const networkFactor = 4;

/**
 * The limits that count for an owner. An owner is an account, by its id, or all guests of an IP
 * address. Some customers of internet providers have hundreds of IPv6 addresses, so the network of
 * an IPv6 address has a limit, too. It is higher, since the network can also have other customers.
 */
export function limitsOf(owner: string, max: number): { owner: string; max: number }[] {
  const network = networkOf(owner);
  const own = { owner, max };
  return network === owner ? [own] : [own, { owner: network, max: max * networkFactor }];
}

/**
 * Whether the owner already has as many things, such as seats, as the limits allow. `owners` names
 * the owner of each thing that exists.
 */
export function isLimitReached(owner: string, max: number, owners: readonly string[]): boolean {
  return limitsOf(owner, max).some((limit) => {
    const isCounted = (other: string) =>
      other === limit.owner || other.startsWith(`${limit.owner}:`);
    return owners.filter(isCounted).length >= limit.max;
  });
}

/**
 * The first 48 bits of an IPv6 address, of which `ipAddressOf` gives 56. IPv4 addresses and the ids of
 * accounts stay as they are. This is for sharing time and memory: limits need the functions above, which
 * leave room for the other customers of a network.
 */
export function networkOf(owner: string): string {
  return owner.split(":", 3).join(":");
}

/** All IP addresses of a network, as `ipAddressOf` gives them. */
export function addressesOf(network: string): string[] {
  if (network.split(":").length !== 3) return [network];
  return Array.from({ length: 256 }, (_, part) => `${network}:${(part << 8).toString(16)}`);
}
