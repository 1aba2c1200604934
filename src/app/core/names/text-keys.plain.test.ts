import { foldName, foldText, isFoundIn, personNameKey, searchKey, slugOf } from './text-keys';

describe('text keys', () => {
  it.each([
    [foldText, '  João \t SÁ ', 'joao sa'],
    [foldText, '@Ana', '@ana'],
    [foldName, ' @@Ana  Reis', 'ana reis'],
    [searchKey, 'Conor O’Neill', 'conor oneill'],
    [searchKey, "O'Neill", 'oneill'],
    [searchKey, 'Gómez‑Pérez', 'gomez perez'],
    [personNameKey, 'Rui Sant´Ana 🎾 -', 'rui santana'],
    [slugOf, ' Liga de Verão! ', 'liga-de-verao'],
    [slugOf, '---', ''],
  ])('%o of "%s" is "%s"', (key, text, expected) => {
    expect(key(text)).toBe(expected);
  });

  it.each([
    ['o neill', 'Conor O’Neill', true],
    ['ONeill', 'Conor O Neill', true],
    ["Sant'Ana", 'Rui Sant Ana', true],
    ['sant ana', 'Rui Santana', true],
    ['eil', 'Conor O Neill', true],
    ['oneill', 'Paulo Neill', false],
    ['reisa', 'Ana Reis', false],
    ['', 'Ana Reis', true],
  ])('a search for "%s" finds "%s": %s', (query, name, isFound) =>
    expect(isFoundIn(searchKey(name), searchKey(query))).toBe(isFound),
  );
});
