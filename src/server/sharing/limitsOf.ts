/** How often the limit of an IP address fits into the limit of its network. */
const addressesPerNetwork = 4;

/**
 * What counts as a single customer of an internet provider. For IPv6, that is all addresses with the
 * same first 48 bits, which some customers have: `ipAddressOf` tells 256 parts of them apart. An IPv4
 * address and the id of an account stay as they are.
 */
export function networkOf(owner: string): string {
  return owner.split(":", 3).join(":");
}

/**
 * The limits for something that an owner uses up: an account, or all guests of an IP address. The
 * addresses of a network also have a common limit. It is higher, so that one address cannot use up
 * what belongs to its neighbours.
 */
export function limitsOf(owner: string, max: number): { owner: string; max: number }[] {
  const network = networkOf(owner);
  const own = { owner, max };
  return network === owner ? [own] : [own, { owner: network, max: max * addressesPerNetwork }];
}

/** All IP addresses of a network, as `ipAddressOf` gives them. An IP address is its own network. */
export function addressesOf(network: string): string[] {
  if (network.split(":").length !== 3) return [network];
  return Array.from({ length: 256 }, (_, part) => `${network}:${(part << 8).toString(16)}`);
}
