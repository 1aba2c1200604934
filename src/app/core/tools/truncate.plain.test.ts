import { expect, it } from 'vitest';

import { truncate } from './truncate';

it('never cuts an emoji in half', () => {
  expect([1, 2, 3, 4].map((length) => truncate('a😀b', length))).toEqual(['a', 'a', 'a😀', 'a😀b']);
});
