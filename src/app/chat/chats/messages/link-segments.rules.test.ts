import { parseChatTextSegments } from './link-segments.rules';

const linksIn = (text: string) => parseChatTextSegments(text).flatMap(({ url }) => url ?? []);

it.each([
  ['Vê https://clube.pt/jogo?id=1.', ['https://clube.pt/jogo?id=1']],
  ['(www.clube.pt)', ['https://www.clube.pt']],
  ['https://pt.wikipedia.org/wiki/Padel_(desporto)', ['https://pt.wikipedia.org/wiki/Padel_(desporto)']],
  ['clube.pt/inscrições, até já!', ['https://clube.pt/inscrições']],
  ['medium.com/@ana', ['https://medium.com/@ana']],
  ['ana@clube.pt', []],
  ['ana.sousa@gmail.com, ana.sousa+padel@gmail.com ou ana.sousa.lima@gmail.com', []],
  ['www.ana@gmail.com ou (www.ana.sousa@gmail.com)', []],
  ['Bom jogo.Até amanhã', []],
  ['jogo.Ate\u0301 jogo.pt2 jogo.pt_a jogo.pt-a jogo.ptж', []],
  ['Está em clube.pt.Até já', ['https://clube.pt']],
  ['1.5 ou 1.2.3', []],
  ['javascript:alert(1)', []],
])('finds the links of "%s"', (text, links) => {
  expect(linksIn(text)).toEqual(links);
});

it('keeps every character of the text', () => {
  const text = 'Olá (https://a.pt).\n\nFim: b.pt!';
  const segments = parseChatTextSegments(text);
  expect(segments.map((segment) => segment.text).join('')).toBe(text);
  expect(new Set(segments.map(({ id }) => id)).size).toBe(segments.length);
});
