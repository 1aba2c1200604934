import { normalizeAppLanguage } from '../../src/app/core/language/app-language';
import type { DocumentReader, StoredDocument } from '../documents/documents';
import { text } from '../documents/values';
import type { LetterFacts } from './letter';
import { opensClub } from '../rules/roles';
import { needsCode, type WaitingMail } from './waiting-mails';

interface Accounts {
  findByEmail(email: string): { readonly uid: string } | undefined;
}

/** What a letter says besides its link, as things stand when it leaves. */
export function readLetterFacts(
  reader: DocumentReader,
  accounts: Accounts,
  { to, kind, link, clubId, fromUserId = '', language = '' }: WaitingMail,
): Omit<LetterFacts, 'link'> {
  const userId = accounts.findByEmail(to)?.uid ?? '';
  const [person, sender] = [userId, fromUserId].map((id) => reader.get(`users/${id}`)?.fields);
  const given = kind === 'resetPassword' && !person ? clubGivenTo(reader, userId, to) : undefined;
  const club = (given ?? reader.get(`clubAccounts/${clubId ?? onlyClubOf(reader, userId)}`))?.fields;
  return {
    kind: given ? 'ownersPassword' : kind,
    // Who has no profile yet reads the language of whoever writes.
    language: normalizeAppLanguage(language || text(person?.['language']) || text(sender?.['language'])),
    club: text(club?.['name']) || (needsCode(kind) ? '' : 'Tovalo'),
    person: text(sender?.['name']) || text(sender?.['nickname']),
    shortCode: kind === 'clubInvite' ? (new URL(link).searchParams.get('code') ?? '') : '',
  };
}

/** A mail about an account speaks for the club that the person knows the app from, if it is just one. */
function onlyClubOf(reader: DocumentReader, userId: string): string {
  const [club, another] = reader.list(`userClubAccess/${userId}/clubs`).filter(({ fields }) => opensClub(fields));
  return club && !another ? club.id : '';
}

/** The profile is stored at the first sign-in: until then, a password is what stands between an owner and the club. */
const clubGivenTo = (
  reader: DocumentReader,
  ownerUserId: string,
  awaitedOwnerEmail: string,
): StoredDocument | undefined =>
  [
    ...(ownerUserId ? reader.find('clubAccounts', { ownerUserId }) : []),
    ...reader.find('clubAccounts', { awaitedOwnerEmail }),
  ][0];
