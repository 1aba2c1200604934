import { emptyDraft, rejoined } from './draft.rules';

const mention = (userId: string) => ({ userId, displayName: userId, leagueId: 'liga' });

it('joins a refused draft with the current one, and mentions each user once', () => {
  const lost = { ...emptyDraft, text: '@bruno vens?', mentions: [mention('bruno')] };
  const since = { ...emptyDraft, text: '@eva e @bruno', mentions: [mention('eva'), mention('bruno')] };
  const { text, mentions } = rejoined(lost, since);
  expect([text, mentions.map(({ userId }) => userId)]).toEqual(['@bruno vens?\n@eva e @bruno', ['bruno', 'eva']]);
  expect(rejoined(lost, emptyDraft)).toMatchObject(lost);
});
