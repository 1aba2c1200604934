/** Returns the network of an IP address: for IPv6 the first 48 bits, because one connection can own all that follows. */
export function lineOf(address: string): string {
  if (!address.includes(':') || address.includes('.')) return address;
  const [start = [], end] = address.split('::').map((part) => part.split(':').filter(Boolean));
  const between = end ? new Array<string>(8 - start.length - end.length).fill('0') : [];
  return [...start, ...between, ...(end ?? [])].slice(0, 3).join(':');
}
