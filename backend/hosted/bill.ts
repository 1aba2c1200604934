/** As the service bills: each document that a question finds, and one for a question that finds nothing. */
export class Bill {
  read = 0;
  written = 0;
  deleted = 0;
}
