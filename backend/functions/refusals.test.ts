import { readdirSync, readFileSync } from 'node:fs';

import { expect, it } from 'vitest';

import { refusalTexts } from '../../src/app/core/connection/refusals.texts';
import { emptyTexts } from '../../src/testing/texts';
import { refuse } from '../errors';
import { errorReply } from '../http/route';

it('says why in every language', () => {
  expect(emptyTexts(refusalTexts)).toEqual([]);
});

it('names the reason beside the sentence', () => {
  expect(errorReply(refuse('resource-exhausted', 'tooOften', '3')).body).toMatchObject({
    error: {
      message: 'Já fizeste isto muitas vezes seguidas. Tenta de novo daqui a 3 min.',
      details: { reason: 'tooOften', value: '3' },
    },
  });
});

it('leaves no function with a sentence of its own', () => {
  const sentences = readdirSync(import.meta.dirname, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.ts') && !/test|fixture|channel-videos/.test(file))
    .flatMap(
      (file) =>
        readFileSync(`${import.meta.dirname}/${file}`, 'utf8').match(/(['`])\p{Lu}[^'`\n]+ [^'`\n]+\.\1/gu) ?? [],
    );
  expect(sentences).toEqual([]);
});
