import { parseUrl } from '../../../core/tools/urls';

const openable = ['https:', 'http:', 'blob:'];

/** Messages can contain any URL: this returns only those with a safe protocol. */
export const safeAddress = (address: string | undefined): string | undefined =>
  openable.includes(parseUrl(address)?.protocol ?? '') ? address : undefined;
