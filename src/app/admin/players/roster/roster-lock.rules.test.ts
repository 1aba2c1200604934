import { rosterNotice } from './roster-lock.rules';

it.each([
  ['openIncomplete', { locked: false, complete: false }],
  ['ready', { locked: false, complete: true }],
  ['fixed', { locked: true, complete: true }],
  ['lockedIncomplete', { locked: true, complete: false }],
  // After an exit in the middle of a season, nobody is told to begin it anew.
  ['lockedByHand', { locked: true, complete: false, hasMatches: true }],
  ['lockedByPlay', { locked: true, complete: false, hasMatches: true, lockedByPlay: true }],
  ['lockedByHand', { locked: true, complete: true, hasMatches: true }],
  ['fixed', { locked: true, complete: false, hasMatches: undefined }],
])('the card of the rosters says "%s" with %o', (notice, situation) => {
  expect(rosterNotice({ lockedByPlay: false, hasMatches: false, ...situation })).toBe(notice);
});
