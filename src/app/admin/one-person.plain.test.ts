import { expect, it } from 'vitest';

import { Documents, Draft } from '../../../backend/documents/documents';
import { storedRecord, text as textIn } from '../../../backend/documents/values';
import { addLeague } from '../../../backend/functions/new-league';
import { aClubPlayer } from '../core/data/people/club-player.fixture';
import { mapClubPlayer, type ClubPlayer } from '../core/data/people/club-player.record';
import { knownPeople, type ClubPersonKnown } from '../core/data/people/known-people.rules';
import { randomFrom } from '../../testing/random';
import { personThere } from '../core/names/people-meant.rules';
import { buildPlayerBulkImportPreview, listToSend } from './players/creation/bulk-import.rules';
import { bulkImportTexts } from './players/creation/bulk-import.texts';
import { conflictFinder } from './players/people/person.rules';
import { parseImportPlayers, type SetupImportLine } from './setup/wizard/import-players.rules';
import { leagueToSend } from './setup/wizard/new-league.rules';
import { defaultWizardFields } from './setup/wizard/wizard-fields';

type Card = Partial<ClubPlayer> & { readonly id: string };

const now = '2026-03-10T18:00:00.000Z';
const ana = { id: 'ana', displayName: 'Ana Reis' };
const withEmail = { ...ana, email: 'ana@x.test' };
const withAccount = { ...withEmail, userId: 'ana-account', accountStatus: 'active' } as const;
const accounts = [{ id: 'ana-account', name: 'Ana Reis Lopes', nickname: 'Aninhas' }];
const rui = { id: 'rui', displayName: 'Rui Sá' };

const answerOf = ({ isOpen, person }: { isOpen: boolean; person?: { id: string } }) =>
  isOpen ? 'ask' : (person?.id ?? 'new');

const previewOf = (text: string, clubPeople: readonly ClubPersonKnown[]) =>
  buildPlayerBulkImportPreview(text, {
    divisions: [],
    clubPeople,
    isSeasonLocked: true,
    people: conflictFinder([]),
    words: {
      texts: bulkImportTexts['pt-PT'],
      noDivision: '',
      invalidEmail: 'email',
      sharedEmail: () => '',
      identityConflict: () => '',
      identityWarning: () => '',
    },
  });

/** The cards of the players in a league, after the server has stored it for the wizard. */
function cardsInNewLeague(lines: readonly SetupImportLine[], cards: readonly ClubPlayer[]): ClubPlayer[] {
  const draft = new Draft(new Documents());
  for (const card of cards) {
    draft.set(`clubPlayers/${card.id}`, storedRecord({ ...card, clubId: 'clube', accountStatus: 'local' }));
  }
  const fields = { ...defaultWizardFields, leagueName: 'Liga' };
  addLeague(draft, 'clube--liga', leagueToSend(fields, lines, { id: 'clube', name: 'Clube' }), 'olga');
  return [...draft.list('divisionMembers')]
    .sort((a, b) => (textIn(a.fields['createdAt']) < textIn(b.fields['createdAt']) ? -1 : 1))
    .map(({ fields: place }) => textIn(place['clubPlayerId']))
    .map((id) => mapClubPlayer(id, draft.get(`clubPlayers/${id}`)!.fields));
}

/** The result of each line: the id of the card that it refers to, "new", or "ask". */
it.each<[string, string, readonly Card[], string]>([
  ['a name alone', 'ana  reis', [ana], 'ana'],
  ['a name alone, and an address since', 'Ana Reis', [withEmail], 'ana'],
  ['an address that the card lacks', 'Ana Reis;;ana@x.test', [ana], 'ana'],
  ['a broken address', 'Ana Reis;;ana@x,test', [withEmail], 'ana'],
  ['a nickname that the card lacks', 'Ana Reis;Nita', [ana], 'ana'],
  ['the nickname of the profile alone', 'Ana Reis;@aninhas', [withAccount], 'ana'],
  ['the name of the profile alone', 'Ana Reis Lopes', [withAccount], 'ana'],
  [
    'an account with another address since',
    'Ana Reis;;old@x.test',
    [{ ...withAccount, earlierEmail: 'old@x.test' }],
    'ana',
  ],
  ['a disabled player', 'Ana Reis', [{ ...withEmail, accountStatus: 'disabled' }], 'ana'],
  [
    'a whole name at the address of a first name',
    'Ana Reis;;ana@x.test',
    [{ ...withEmail, displayName: 'Ana' }],
    'ana',
  ],
  ['a relative at one address', 'Eva Reis;;ana@x.test', [withEmail], 'new'],
  ['a relative of a disabled player', 'Eva Reis;;ana@x.test', [{ ...withEmail, accountStatus: 'disabled' }], 'new'],
  ['a namesake with another address', 'Ana Reis;;other@x.test', [withEmail], 'new'],
  ['a namesake with another nickname', 'Ana Reis;Nita', [withAccount], 'new'],
  ['one of two namesakes', 'Ana Reis', [withEmail, { ...ana, id: 'other' }], 'ask'],
  [
    'two namesakes, one by her address',
    'Ana Reis\nAna Reis;;ana@x.test',
    [withEmail, { ...ana, id: 'other' }],
    'other ana',
  ],
  ['two namesakes without a difference', 'Rui Sá\nRui Sá', [rui, { ...rui, id: 'rui-2' }], 'rui rui-2'],
  [
    'a name with a space in place of an apostrophe',
    'Conor O Neill',
    [{ id: 'conor', displayName: 'Conor O’Neill', email: 'conor@x.test' }],
    'ask',
  ],
  ['one line twice', 'Ana Reis\nAna Reis', [withEmail], 'ana ask'],
  ['one person in two ways', 'Ana Reis\nAna Reis;;ana@x.test', [withEmail], 'ask ana'],
])('%s has the same result in the wizard, the import and the form', (_, text, stored, expected) => {
  const cards = stored.map((card) => aClubPlayer({ createdAt: now, ...card }));
  const people = knownPeople({ cards, accounts });
  const inWizard = parseImportPlayers(text, 1, people);
  expect(inWizard.map(({ meant }) => answerOf(meant)).join(' ')).toBe(expected);

  const preview = previewOf(text, people);
  expect(preview.map(({ meant }) => answerOf(meant)).join(' ')).toBe(expected);
  expect(preview.some(({ errors }) => errors.includes(bulkImportTexts['pt-PT'].severalPeople))).toBe(
    expected.includes('ask'),
  );

  // The form has a single person, and only says whether the club has a card for them.
  const inForm = inWizard.map((line) => (personThere(line, people) ? 'there' : 'new')).join(' ');
  expect(inForm).toBe(expected.replace(/\b(?!new\b)[\w-]+/g, 'there'));

  // The import and the wizard store what they have shown, without asking again.
  const newcomers = listToSend(preview, 'season', [], new Date(now)).players.filter(({ personId }) => !personId);
  expect(newcomers).toHaveLength(expected.split(' ').filter((answer) => ['new', 'ask'].includes(answer)).length);
  const stays = cardsInNewLeague(inWizard, cards).map(({ id }) => (cards.some((card) => card.id === id) ? id : 'new'));
  expect(stays.join(' ')).toBe(expected.replaceAll('ask', 'new'));
});

it('the wizard and the import read any list in the same way, and recognise all players when it is imported again', () => {
  const random = randomFrom(1);
  const one = <T>(among: readonly T[]): T => among[Math.floor(random() * among.length)]!;
  const names = [
    'Ana Reis',
    'ANA  REIS',
    'Ana',
    'Ana R.',
    'Ana Reis Lopes',
    'Zé Silva',
    'José Silva',
    'D. Rosa',
    'Mano',
  ];
  const nicknames = ['', 'Nita', '@nita', 'Mano'];
  const emails = ['', 'a@x.test', 'A@X.test', 'b@x.test', 'b@x,test'];
  const lineOf = (): string => {
    const [name, email, separator] = [one(names), one(emails), one([';', ', ', '\t'])];
    const cells = one([
      [name],
      [name, email],
      email ? [email, name] : [name],
      [name, one(nicknames), email, 'fora da liga'],
    ]);
    return one(['', '1. ', '• ', '[18:22, 12/03/2026] Olga: ']) + cells.join(separator);
  };
  for (let list = 0; list < 300; list++) {
    const cards = ['a', 'b', 'c'].map((id) => {
      const [displayName, nickname, email] = [
        one(names),
        one(nicknames) || undefined,
        one(['', 'a@x.test']) || undefined,
      ];
      return aClubPlayer({ id, displayName, nickname, email, userId: one([undefined, id]), createdAt: now });
    });
    const text = one(['', 'Nome;Email\n']) + [lineOf(), lineOf(), lineOf()].join('\n');
    const people = knownPeople({ cards, accounts: [] });
    const players = parseImportPlayers(text, 1, people);
    const seen = (lines: readonly Pick<(typeof players)[number], 'displayName' | 'nickname' | 'email' | 'meant'>[]) =>
      lines.map(({ displayName, nickname = '', email = '', meant }) => [displayName, nickname, email, answerOf(meant)]);
    expect(seen(players), text).toEqual(seen(previewOf(text, people)));

    if (players.some(({ meant }) => meant.isOpen)) continue;
    const stored = cardsInNewLeague(players, cards);
    const newcomers = stored.filter(({ id }) => cards.every((card) => card.id !== id));
    const again = parseImportPlayers(text, 1, knownPeople({ cards: [...cards, ...newcomers], accounts: [] }));
    expect(
      again.map(({ meant }) => meant.person?.id),
      text,
    ).toEqual(stored.map(({ id }) => id));
  }
});
