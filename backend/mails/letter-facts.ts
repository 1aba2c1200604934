import { normalizeAppLanguage } from '../../src/app/core/language/app-language';
import type { DocumentReader, StoredDocument } from '../documents/documents';
import { text } from '../documents/values';
import type { LetterFacts } from './letter';
import { opensClub } from '../rules/roles';
import { needsCode, type WaitingMail } from './waiting-mails';

interface Accounts {
  findByEmail(email: string): { readonly uid: string } | undefined;
}

/** Reads the current names and language for a mail that is about to be sent. */
export function readLetterFacts(
  reader: DocumentReader,
  accounts: Accounts,
  { to, kind, link, clubId, fromUserId = '', language = '' }: WaitingMail,
): Omit<LetterFacts, 'link'> {
  const userId = accounts.findByEmail(to)?.uid ?? '';
  const [person, sender] = [userId, fromUserId].map((id) => reader.get(`users/${id}`)?.fields);
  const newClub = kind === 'resetPassword' && !person ? clubOfNewOwner(reader, userId, to) : undefined;
  const club = (newClub ?? reader.get(`clubAccounts/${clubId ?? onlyClubOf(reader, userId)}`))?.fields;
  return {
    kind: newClub ? 'ownersPassword' : kind,
    // Recipients without a profile get the sender's language.
    language: normalizeAppLanguage(language || text(person?.['language']) || text(sender?.['language'])),
    club: text(club?.['name']) || (needsCode(kind) ? '' : 'Tovalo'),
    person: text(sender?.['name']) || text(sender?.['nickname']),
    shortCode: kind === 'clubInvite' ? (new URL(link).searchParams.get('code') ?? '') : '',
  };
}

/** Returns the id of the user's club, if there is only one. Mails about an account then show the club's name. */
function onlyClubOf(reader: DocumentReader, userId: string): string {
  const [club, another] = reader.list(`userClubAccess/${userId}/clubs`).filter(({ fields }) => opensClub(fields));
  return club && !another ? club.id : '';
}

/** Returns the club of an owner who has never signed in. The password mail then introduces this club. */
const clubOfNewOwner = (
  reader: DocumentReader,
  ownerUserId: string,
  awaitedOwnerEmail: string,
): StoredDocument | undefined =>
  [
    ...(ownerUserId ? reader.find('clubAccounts', { ownerUserId }) : []),
    ...reader.find('clubAccounts', { awaitedOwnerEmail }),
  ][0];
