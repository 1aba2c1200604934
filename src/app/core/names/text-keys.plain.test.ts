import { foldName, foldText, personNameKey, searchKey, slugOf } from './text-keys';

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
});
