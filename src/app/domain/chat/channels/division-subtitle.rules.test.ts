import { translateChannelSubtitle } from './division-subtitle.rules';

describe('a stored channel subtitle', () => {
  it.each([
    ['Divisão 1 · canal da divisão', 'en-GB', 'Division 1 · division channel'],
    ['Division 2 · division channel', 'es-ES', 'División 2 · canal de la división'],
    ['Ouro · canal de la división', 'pt-PT', 'Ouro · canal da divisão'],
    ['Canal geral do clube', 'en-GB', 'General channel of the club'],
    ['Canal geral do clube', 'pt-PT', 'Canal geral do clube'],
    ['Divisão 1 · Jornada 3 · Substituto necessário', 'es-ES', 'División 1 · Jornada 3 · Se necesita suplente'],
    ['Avisos da Divisão 1', 'en-GB', 'Avisos da Division 1'],
  ] as const)('%s reads in %s: %s', (stored, language, shown) => {
    expect(translateChannelSubtitle(stored, language)).toBe(shown);
  });
});
