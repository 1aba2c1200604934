import { inNumber } from './plural.rules';

it.each([
  ['1 divisão(ões) criada(s)', '1 divisão criada'],
  ['2 divisão(ões) criada(s)', '2 divisões criadas'],
  ['3 canal(is) e 1 mensagem(ns)', '3 canais e 1 mensagem'],
  ['1 vaga(s) por preencher e 2 jogador(es) acima do limite', '1 vaga por preencher e 2 jogadores acima do limite'],
  ['0 match(es) in the next 7 days', '0 matches in the next 7 days'],
  ['12 división(es)', '12 divisiones'],
  ['Época (2)', 'Época (2)'],
  ['Adicionar emoji(s)', 'Adicionar emoji(s)'],
])('writes "%s" as "%s"', (text, expected) => {
  expect(inNumber(text)).toBe(expected);
});
