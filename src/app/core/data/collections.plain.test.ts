import { buildClubPlayerLeagueMembershipId, documentIds, splitPairId } from './collections';

describe('document ids', () => {
  it('keep the parts of a pair apart, whatever the first one contains', () => {
    expect(splitPairId(documentIds.chatReadState('liga__global', 'ana'))).toEqual(['liga__global', 'ana']);
    expect(splitPairId('alone')).toEqual(['alone', '']);
  });

  it('take an inbox item as part of a path', () => {
    expect(documentIds.appNotificationState('u1', 'chat_mention:L__global:m-1')).toBe('u1__chat_mention_L__global_m-1');
  });

  it('are trimmed only where a membership gets its own id', () => {
    expect(documentIds.penalty(' division', 'ana')).toBe(' division__ana');
    expect(buildClubPlayerLeagueMembershipId(' ana ', ' liga')).toBe('ana__liga');
  });
});
