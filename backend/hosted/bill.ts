/** Billed operations. A query that finds nothing is billed as one read. */
export class Bill {
  read = 0;
  written = 0;
  deleted = 0;
}
