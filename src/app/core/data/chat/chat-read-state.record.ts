/** How many messages of a channel a user has seen. */
export interface ChatReadState {
  readonly schemaVersion: 2;
  readonly leagueId: string;
  readonly channelId: string;
  readonly userId: string;
  readonly counterEpoch: string;
  readonly readCount: number;
  readonly lastReadMessageId?: string;
  readonly lastReadMessageAt?: string;
  readonly lastReadAt?: string;
  readonly updatedAt: string;
}
