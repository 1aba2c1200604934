import { emailKey } from '../../../core/names/text-keys';
import { sha256 } from '../../../core/tools/sha-256';

/** A hash of the email address for the id of an invite, which must not reveal the address. */
export const createClubInviteEmailHash = (email: string): string => sha256(emailKey(email)).slice(0, 16);
