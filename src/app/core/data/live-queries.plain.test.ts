import { expect, it } from 'vitest';

import { CodedError } from '../connection/failure.rules';
import { LiveQueries } from './live-queries';

it('answers a refused query once the user may read it', () => {
  const queries = new LiveQueries<[string]>();
  const answers: string[] = [];
  let isAllowed = false;
  let listeners = 0;
  const follow = (key: string, code: string) =>
    queries.follow(
      key,
      { found: (answer) => answers.push(answer), failed: ({ message }) => answers.push(message) },
      ({ found, failed }) => {
        listeners++;
        if (isAllowed) found(key);
        else failed(new CodedError(code));
        return () => undefined;
      },
    );
  follow('chat', 'permission-denied');
  follow('offline', 'unavailable');
  const leave = follow('left', 'permission-denied');
  leave();
  isAllowed = true;
  queries.restartRefused();
  expect([answers, listeners]).toEqual([['permission-denied', 'unavailable', 'permission-denied', 'chat'], 4]);
});
