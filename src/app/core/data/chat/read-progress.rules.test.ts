import { unreadAmong, withOwnMessages, type ReadProgress } from './read-progress.rules';

it.each<[string, ReadProgress, readonly number[], number, ReadProgress, number]>([
  ['after the last read one', { readCount: 4 }, [5], 5, { readCount: 5, ownSequences: [] }, 0],
  ['after three unread ones', { readCount: 4 }, [8], 8, { readCount: 4, ownSequences: [8] }, 3],
  ['after another own one', { readCount: 4, ownSequences: [8] }, [9], 10, { readCount: 4, ownSequences: [8, 9] }, 4],
  ['that was counted before', { readCount: 4, ownSequences: [8] }, [8], 8, { readCount: 4, ownSequences: [8] }, 3],
  ['that is read by now', { readCount: 9, ownSequences: [8] }, [7], 9, { readCount: 9, ownSequences: [] }, 0],
  ['that closes a gap', { readCount: 4, ownSequences: [6] }, [5], 7, { readCount: 6, ownSequences: [] }, 1],
])('counts unread messages with an own one %s', (_where, before, sent, messageCount, after, unread) => {
  const progress = withOwnMessages(before, sent);
  expect(progress).toEqual(after);
  expect(unreadAmong(messageCount, progress)).toBe(unread);
});
