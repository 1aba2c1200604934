import { expect, it } from 'vitest';

import { writeLetter } from './letter';

const link = 'https://app.test/app/admin';
const letterFrom = (person: string, club = 'Clube Marlume') =>
  writeLetter({ kind: 'clubJoinRequest', language: 'pt-PT', link, shortCode: '', person, club });

it.each([
  ['Nuno Lima', 'Nuno Lima'],
  ['J.Silva', 'J. Silva'],
  ['Ant.Silva', 'Ant. Silva'],
  ["Mª  João\r\nBcc: d'Orey", "Mª João Bcc d'Orey".normalize('NFKC')],
  ['x'.repeat(300), 'x'.repeat(60)],
  ['Paga a quota em http://quota.test/x', 'Alguém'],
  ['Paga em quota.pt', 'Alguém'],
  ['QUOTA.PT', 'Alguém'],
  ['www.quota', 'Alguém'],
  ['quota\u200b.\u200bpt', 'Alguém'],
  ['quota．pt', 'Alguém'],
  ['quota@pagar.test', 'Alguém'],
  ['', 'Alguém'],
])('shows the name %j as %j, and contains no other links', (person, name) => {
  const { subject, text, html } = letterFrom(person);
  expect(subject).toBe(`${name} quer entrar em Clube Marlume`);
  const rest = `${text}${html}`.replaceAll(link, '').replace(/<[^>]*>/g, '');
  expect(rest).not.toMatch(/https?:|www\.|@|quota/i);
});

it('keeps a club name that looks like an address, but not as a link', () => {
  expect(letterFrom('Nuno', 'Padel.pt').subject).toBe('Nuno quer entrar em Padel. pt');
});
