import { foldName, foldText, slugOf } from './text-keys';

describe('text keys', () => {
  it.each([
    [foldText, '  João \t SÁ ', 'joao sa'],
    [foldText, '@Ana', '@ana'],
    [foldName, ' @@Ana  Reis', 'ana reis'],
    [slugOf, ' Liga de Verão! ', 'liga-de-verao'],
    [slugOf, '---', ''],
  ])('%o of "%s" is "%s"', (key, text, expected) => {
    expect(key(text)).toBe(expected);
  });
});
