import { calledNames, calledPairs, withoutMiddleNames } from './called-names.rules';

it.each([
  [
    ['Ana Reis', 'João Martins', 'Inês Marques', 'Maria Francisca de Vasconcelos'],
    ['Ana', 'João', 'Inês', 'Maria'],
  ],
  [
    ['Ana Reis', 'Rui Lobo', 'ana Luz', 'Eva Couto'],
    ['Ana R.', 'Rui', 'ana L.', 'Eva'],
  ],
  [
    ['Ana Reis', 'Ana Ramos', 'Ana Luz', 'Ana'],
    ['Ana Reis', 'Ana Ramos', 'Ana L.', 'Ana'],
  ],
  [
    ['Rui Sá', 'Rui Manuel Sá', 'Rui Pedro Sá', 'Eva'],
    ['Rui Sá', 'Rui Manuel Sá', 'Rui Pedro Sá', 'Eva'],
  ],
  [
    ['Ana Reis', 'Ana Reis', 'Eva Couto', 'Gil Nunes'],
    ['Ana Reis', 'Ana Reis', 'Eva', 'Gil'],
  ],
  [
    ['(Sub) Ana Reis', 'Ana Luz', 'Sub', 'Sub 2'],
    ['(Sub) Ana R.', 'Ana L.', 'Sub', 'Sub 2'],
  ],
  [
    ['Jogador 18', 'Jogador 2', 'Émile Ávila', 'Emile avo'],
    ['Jogador 18', 'Jogador 2', 'Émile Ávila', 'Emile avo'],
  ],
  [
    ['', ' Óscar  Luz ', '李 伟'],
    ['', 'Óscar', '李'],
  ],
])('shortens %j to %j', (names, called) => {
  expect(calledNames(names)).toEqual(called);
});

it('shortens the names in the title of a match channel, but not in a custom title', () => {
  expect(calledPairs('Ana Reis / Rui Lobo vs Ana Luz / Sub')).toBe('Ana R. / Rui vs Ana L. / Sub');
  expect(calledPairs('Final do torneio')).toBe('Final do torneio');
});

it('leaves out middle names only where the surname is too long, and the rest is clear', () => {
  const names = [
    'Maria da Conceição Alvarenga (2)',
    'Rui Manuel Sá',
    'Ana de Sousa Bettencourt',
    'Ana do Carmo Bettencourt',
  ];
  expect(withoutMiddleNames(names, 13)).toEqual(['Maria Alvarenga (2)', ...names.slice(1)]);
});
