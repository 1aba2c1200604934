import { buildSafeFileName, formatFileSize } from './file-names.rules';

const megabyte = 1024 * 1024;

it.each([
  ['Relatório Final.PDF', 'relatorio-final.pdf'],
  ['!!!.png', 'ficheiro.png'],
  ['sem ponto', 'sem-ponto'],
  ['foto.jp/../g?x=1', 'foto-jp.gx1'],
  ['foto.', 'foto'],
  [`${'a'.repeat(90)}.webp`, `${'a'.repeat(80)}.webp`],
])('stores %j as %j', (name, safeName) => {
  expect(buildSafeFileName(name)).toBe(safeName);
});

it.each([
  [0, ''],
  [100, '1 KB'],
  [1.5 * megabyte, '1.5 MB'],
  [5 * megabyte - 1, '5.0 MB'],
  [12 * megabyte, '12 MB'],
])('labels %i bytes as %j', (bytes, label) => {
  expect(formatFileSize(bytes)).toBe(label);
});
