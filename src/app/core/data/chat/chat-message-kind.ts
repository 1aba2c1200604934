export const chatSystemMessageKinds = [
  'announcement',
  'match_scheduled',
  'match_rescheduled',
  'match_result_submitted',
  'match_result_confirmed',
  'match_finalized',
  'reschedule_requested',
  'reschedule_rejected',
  'substitute_requested',
  'substitute_request_broadcast',
  'substitute_accepted',
  'substitute_assigned',
  'substitute_assigned_broadcast',
  'absence_reported',
  'open_match_created',
  'channel_archived',
] as const;
export type ChatSystemMessageKind = (typeof chatSystemMessageKinds)[number];

export const chatMessageKinds = ['user', 'system'] as const;
export type ChatMessageKind = (typeof chatMessageKinds)[number];
