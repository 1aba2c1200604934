import { buildClubPlayerLeagueMembershipId, documentIds, splitPairId } from './collections';

describe('document ids', () => {
  it('split a pair at its last separator', () => {
    expect(splitPairId(documentIds.chatReadState('liga__global', 'ana'))).toEqual(['liga__global', 'ana']);
    expect(splitPairId('alone')).toEqual(['alone', '']);
  });

  it('replace the special characters of a notification id', () => {
    expect(documentIds.appNotificationState('u1', 'chat_mention:L__global:m-1')).toBe('u1__chat_mention_L__global_m-1');
  });

  it('are trimmed only for the stored id of a membership', () => {
    expect(documentIds.penalty(' division', 'ana')).toBe(' division__ana');
    expect(buildClubPlayerLeagueMembershipId(' ana ', ' liga')).toBe('ana__liga');
  });
});
