import { emptyDraft, rejoined } from './draft.rules';

const call = (userId: string) => ({ userId, displayName: userId, leagueId: 'liga' });

it('joins what was refused with what was written since, and calls everybody in both once', () => {
  const lost = { ...emptyDraft, text: '@bruno vens?', mentions: [call('bruno')] };
  const since = { ...emptyDraft, text: '@eva e @bruno', mentions: [call('eva'), call('bruno')] };
  const { text, mentions } = rejoined(lost, since);
  expect([text, mentions.map(({ userId }) => userId)]).toEqual(['@bruno vens?\n@eva e @bruno', ['bruno', 'eva']]);
  expect(rejoined(lost, emptyDraft)).toMatchObject(lost);
});
