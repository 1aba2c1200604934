import { underWhiteText } from './colour.rules';

it.each([
  ['#111827', '#111827'],
  ['#3880ff', '#266eed'],
  ['white', '#266eed'],
  ['#ffffff', '#757575'],
])('%s carries white text as %s', (colour, shade) => expect(underWhiteText(colour)).toBe(shade));
