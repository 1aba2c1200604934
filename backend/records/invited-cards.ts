import type { DocumentChange, Draft } from '../documents/documents';
import { text } from '../documents/values';
import { emailOn } from '../rules/roles';
import { changesOf, versionsOf } from './changes';

/** Copies the address of a pending invite to its card, so that access rules let the invited person read the card. */
export function keepInvitedCards(draft: Draft, changes: readonly DocumentChange[]): void {
  const invites = changesOf(changes, 'clubInvites').flatMap(versionsOf);
  const changed = changesOf(changes, 'clubPlayers', 'clubId', 'invitedEmail').flatMap(({ after }) => after?.id ?? []);
  const cards = new Set([...invites.map(({ playerId }) => text(playerId)), ...changed]);
  if (cards.size === 0) return;

  const offers = new Map<string, string>();
  for (const { fields } of draft.find('clubInvites', { playerId: cards })) {
    const isPending = (fields['status'] ?? 'pending') === 'pending';
    if (isPending) offers.set(`${text(fields['clubId'])}/${text(fields['playerId'])}`, emailOn(fields));
  }
  for (const id of cards) {
    const card = draft.get(`clubPlayers/${id}`);
    if (!card) continue;
    const { invitedEmail: stored, ...fields } = card.fields;
    const invitedEmail = offers.get(`${text(fields['clubId'])}/${id}`);
    if (invitedEmail !== stored) draft.set(card.path, { ...fields, ...(invitedEmail && { invitedEmail }) });
  }
}
