import { rosterNotice } from './roster-lock.rules';

it.each([
  ['openIncomplete', { locked: false, complete: false }],
  ['ready', { locked: false, complete: true }],
  ['fixed', { locked: true, complete: true }],
  ['lockedIncomplete', { locked: true, complete: false }],
  // After an exit during the season, the notice must not suggest a reset.
  ['lockedByHand', { locked: true, complete: false, hasMatches: true }],
  ['lockedByPlay', { locked: true, complete: false, hasMatches: true, lockedByPlay: true }],
  ['lockedByHand', { locked: true, complete: true, hasMatches: true }],
  ['fixed', { locked: true, complete: false, hasMatches: undefined }],
])('shows the notice "%s" for %o', (notice, situation) => {
  expect(rosterNotice({ lockedByPlay: false, hasMatches: false, ...situation })).toBe(notice);
});
