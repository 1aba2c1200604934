import type { AppLanguage } from '../../core/language/app-language';
import type { TrainingGroup } from '../../core/data/training/training-group.record';
import type { TrainingJoinRequest } from '../../core/data/training/training-join-request.record';
import type {
  TrainingNotification,
  TrainingNotificationKind,
} from '../../core/data/training/training-notification.record';
import { translateWeekdayLabel } from '../../core/language/weekday-label.rules';
import { lookOf, type FoundNotification } from './app-notification';
import { notificationTexts } from './notification.texts';

/** `group` and `request` are undefined if they aren't loaded. */
export function buildTrainingInboxNotification(
  language: AppLanguage,
  { id, kind, clubId, groupId, requestId, playerName, hadPlace, createdAt }: TrainingNotification,
  group: TrainingGroup | undefined,
  request: TrainingJoinRequest | undefined,
): FoundNotification {
  const texts = notificationTexts[language];
  const name = group && translateWeekdayLabel(group.name, language);
  const lesson = name ? texts.lessonOf(name) : texts.lesson;
  const player = request?.displayName.trim() || texts.aPlayer;
  const words: Record<TrainingNotificationKind, readonly [title: string, body: string]> = {
    training_join_request_received: [texts.lessonRequest, texts.askedToJoin(player, lesson)],
    training_join_request_accepted: [texts.lessonAccepted, texts.acceptedInto(lesson, group?.coachName.trim() ?? '')],
    training_join_request_rejected: [texts.lessonRejected, texts.notAcceptedInto(lesson)],
  };
  const lost = (): readonly [title: string, body: string] =>
    group?.status === 'archived'
      ? [texts.classEnded, texts.endedWith(lesson)]
      : [texts.placeLost, texts.noPlaceIn(lesson)];
  const [heading, body] = hadPlace ? lost() : words[kind];
  const title = [heading, playerName].filter(Boolean).join(' · ');
  return { ...lookOf(kind), id, title, body, meta: texts.lessons, clubId, groupId, requestId, createdAt };
}
