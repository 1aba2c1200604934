const primes = (count: number): number[] => {
  const found: number[] = [];
  for (let number = 2; found.length < count; number++) {
    if (found.every((prime) => number % prime !== 0)) found.push(number);
  }
  return found;
};
/** The first 32 bits of the fractional part of a number. */
const fraction = (value: number): number => ((value % 1) * 2 ** 32) | 0;

const constants = primes(64).map((prime) => fraction(Math.cbrt(prime)));
const start = primes(8).map((prime) => fraction(Math.sqrt(prime)));
const rotated = (value: number, by: number): number => (value >>> by) | (value << (32 - by));

function padded(bytes: Uint8Array): DataView {
  const view = new DataView(new ArrayBuffer(Math.ceil((bytes.length + 9) / 64) * 64));
  new Uint8Array(view.buffer).set([...bytes, 0x80]);
  view.setUint32(view.byteLength - 4, bytes.length * 8);
  return view;
}

/**
 * SHA-256 of a short text as hexadecimal digits. Browsers offer it only over HTTPS, but the ids that are made with it
 * must be the same everywhere.
 */
export function sha256(text: string): string {
  const message = padded(new TextEncoder().encode(text));
  const digest = [...start];
  for (let block = 0; block < message.byteLength; block += 64) {
    const words = Array.from({ length: 16 }, (_, index) => message.getInt32(block + index * 4));
    for (let index = 16; index < 64; index++) {
      const [a, b] = [words[index - 15]!, words[index - 2]!];
      const early = rotated(a, 7) ^ rotated(a, 18) ^ (a >>> 3);
      const late = rotated(b, 17) ^ rotated(b, 19) ^ (b >>> 10);
      words.push((words[index - 16]! + early + words[index - 7]! + late) | 0);
    }
    let [a, b, c, d, e, f, g, h] = digest as [number, number, number, number, number, number, number, number];
    for (let round = 0; round < 64; round++) {
      const choice = (e & f) ^ (~e & g);
      const majority = (a & b) ^ (a & c) ^ (b & c);
      const first = h + (rotated(e, 6) ^ rotated(e, 11) ^ rotated(e, 25)) + choice + constants[round]! + words[round]!;
      const second = (rotated(a, 2) ^ rotated(a, 13) ^ rotated(a, 22)) + majority;
      [h, g, f, e, d, c, b, a] = [g, f, e, (d + first) | 0, c, b, a, (first + second) | 0];
    }
    [a, b, c, d, e, f, g, h].forEach((value, index) => (digest[index] = (digest[index]! + value) | 0));
  }
  return digest.map((value) => (value >>> 0).toString(16).padStart(8, '0')).join('');
}
