/** Returns the network of an IP address: for IPv6 the first 64 bits, which all addresses of one device share. */
export function networkOf(address: string): string {
  if (!address.includes(':') || address.includes('.')) return address;
  const [start = [], end] = address.split('::').map((part) => part.split(':').filter(Boolean));
  const between = end ? new Array<string>(8 - start.length - end.length).fill('0') : [];
  return [...start, ...between, ...(end ?? [])].slice(0, 4).join(':');
}

/** Returns the first 48 bits of an IPv6 network, because one connection can own all networks in them. */
export const wideNetworkOf = (network: string): string =>
  network.includes('.') ? network : network.split(':').slice(0, 3).join(':');
