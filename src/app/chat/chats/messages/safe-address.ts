import { parseUrl } from '../../../core/tools/urls';

const openable = ['https:', 'http:', 'blob:'];

/** Anybody can write an address into a message: only what a browser opens as a page or a file is followed. */
export const safeAddress = (address: string | undefined): string | undefined =>
  openable.includes(parseUrl(address)?.protocol ?? '') ? address : undefined;
