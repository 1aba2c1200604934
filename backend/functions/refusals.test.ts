import { readdirSync, readFileSync } from 'node:fs';

import { expect, it } from 'vitest';

import { refusalTexts, refusalWords } from '../../src/app/core/connection/refusals.texts';
import { chatRefusals } from '../../src/app/core/data/chat/chat-refusals.texts';
import { leagueRefusals } from '../../src/app/core/data/leagues/league-refusals.texts';
import { fileRefusals } from '../../src/app/core/files/file-refusals.texts';
import { inviteRefusals } from '../../src/app/core/joining/invite-refusals.texts';
import { translateStaticUiText } from '../../src/app/i18n/static-ui/translate';
import { emptyTexts } from '../../src/testing/texts';
import { refuse } from '../errors';
import { errorReply } from '../http/route';

it.each([refusalTexts, chatRefusals, fileRefusals, inviteRefusals, leagueRefusals])(
  'has every refusal in all languages',
  (table) => expect(emptyTexts(table)).toEqual([]),
);

it('sends the reason with the text', () => {
  expect(errorReply(refuse('resource-exhausted', 'tooOften', '3')).body).toMatchObject({
    error: {
      message: 'Já fizeste isto muitas vezes seguidas. Tenta de novo daqui a 3 min.',
      details: { reason: 'tooOften', value: '3' },
    },
  });
});

it('names a weekday in the language of the text', () => {
  expect(refusalWords('slotOutside', 'Quinta-feira · 18:00', 'en-GB')).toContain('“Thursday · 18:00”');
  expect(refusalWords('slotOutside', 'Quinta-feira · 18:00', 'es-ES')).toContain('“jueves · 18:00”');
});

const sourcesIn = (folder: string, others = /test|fixture/): string[] =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.ts') && !others.test(file))
    .map((file) => readFileSync(`${folder}/${file}`, 'utf8'));

it('finds no texts for users in the functions themselves', () => {
  const sentences = sourcesIn(import.meta.dirname, /test|fixture|channel-videos/).flatMap(
    (source) => source.match(/(['`])\p{Lu}[^'`\n]+ [^'`\n]+\.\1/gu) ?? [],
  );
  expect(sentences).toEqual([]);
});

it('finds no error text in the app without a translation', () => {
  const refused = sourcesIn(`${import.meta.dirname}/../../src/app`)
    .flatMap((source) => {
      const named = new Map(
        [...source.matchAll(/^const (\w+) =\s*(['`])(.+?)\2;/gm)].map(([, name, , text]) => [name, text]),
      );
      const thrown = source.matchAll(/new Error\(\s*(?:(['`])(.+?)\1|(\w+)\b(?![.(]))/g);
      return [...thrown].map(([, , sentence, name]) => sentence ?? named.get(name) ?? '');
    })
    .filter((sentence) => sentence.includes(' '))
    .map((sentence) => sentence.replace(/\$\{.+?\}/g, 'X'));
  expect(refused.filter((sentence) => !translateStaticUiText(sentence, 'en-GB'))).toEqual([]);
});
