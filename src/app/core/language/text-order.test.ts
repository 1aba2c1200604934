import { dictionaryOrder, naturalOrder } from './text-order';

const texts = [
  ...[
    'Ana',
    'ana',
    'Ána',
    'Ana Sá',
    'Anabela',
    'Ana-Rita',
    'Añil',
    'Anzol',
    'Zé',
    'Zeca',
    'ze',
    'Ângelo',
    'Óscar',
    'Ñandu',
    'Nuno',
    '',
  ],
  ...[
    'Divisão 2',
    'divisao 10',
    'Divisão 1b',
    'Divisão A',
    'Divisão',
    'Liga Noturna',
    'Liga de Verão',
    "D'Ávila",
    '2ª',
    'div-1',
    'div-2',
    'div-10',
  ],
];

it.each([
  ['dictionaryOrder', dictionaryOrder, undefined],
  ['naturalOrder', naturalOrder, { numeric: true, sensitivity: 'base' }],
] as const)('%s sorts like the browser', (_who, order, options) => {
  const expected = new Intl.Collator(undefined, options).compare;
  for (const a of texts) {
    for (const b of texts) expect([a, b, Math.sign(order(a, b))]).toEqual([a, b, expected(a, b)]);
  }
});
