import { expect, it } from 'vitest';

import { listFormat } from './list-format.texts';
import { pastedHeading } from './pasted-headings.rules';

it.each([
  'Div Costa',
  'Diva 3',
  'Ana Divisão',
  'Divisão 1; Ana Reis',
  '1ª divisão, Ana Reis, ana@ria.test',
  '3ª divisão: Ana, Rui',
  'Liga da Foz',
  'Ana na liga ✅',
  '🎾 Liga: Ana 🎾',
])('reads "%s" as a player', (line) => expect(pastedHeading(line)).toBeUndefined());

it.each(Object.values(listFormat))('reads the heading in the hint "%s"', (hint) => {
  const heading = /“(Divis\S+ 1)”/.exec(hint)?.[1] ?? '';
  expect(pastedHeading(heading)).toEqual({ division: '1' });
});

it.each([
  ...['*3ª divisão* 🎾', '3.ª Divisão:', '3a division', '3rd Division', 'Divisão 3', 'DIV. 3', '3ª Div. (8)'],
  ...[
    '3️⃣ Divisão 3',
    'Divisão 3;;;',
    'Terceira divisão',
    'Tercera división:',
    '3ª Divisão - terças 19h',
    'Divisão 3 (terças, 20h)',
    'Divisão 3 - sem suplentes',
  ],
])('reads "%s" as a heading', (line) => expect(pastedHeading(line)).toEqual({ division: '3' }));

it.each(['🎾 Liga de los martes 🎾', '*Torneio da Foz* 🏆', '🎾 Tuesday League'])('reads "%s" as a title', (line) =>
  expect(pastedHeading(line)).toEqual({}),
);
