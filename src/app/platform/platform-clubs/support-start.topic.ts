import { computed, inject, signal } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import { PlatformAdminService, type PlatformClubSummary } from '../../core/rights/platform-admin.service';
import { uniqueId } from '../../core/tools/unique-id';
import { typedText } from '../shared/typed-text';
import type { ClubListTopic } from './club-list.topic';
import { appOrigin, getSupportAppUrl } from './clubs.rules';

const shortestReason = 5;

export type SupportStartTopic = ReturnType<typeof supportStartTopic>;

/** Starts an audited support session in a club, in a new window. */
export function supportStartTopic(list: ClubListTopic) {
  const platform = inject(PlatformAdminService);
  const supportClub = signal<PlatformClubSummary | null>(null);
  const supportReason = signal('');
  let requestId = uniqueId();
  const opening = oneAtATime(list.error);
  const canStartSupport = computed(() => supportReason().trim().length >= shortestReason && !opening.busy());

  function requestSupport(club: PlatformClubSummary): void {
    list.clearNotices();
    supportReason.set('');
    requestId = uniqueId();
    supportClub.set(club);
  }

  function closeSupport(): void {
    if (!opening.busy()) supportClub.set(null);
  }

  async function startSupport(): Promise<void> {
    const club = supportClub();
    if (!club || !canStartSupport()) return;
    // Browsers only open a window during the tap, so it opens before its URL is known.
    const opened = openWaitingWindow(list.texts.windowTitle(club.name), list.texts.windowBody());
    list.clearNotices();
    const isOpened = await opening.run(async () => {
      const { session, handoffCode } = await platform.startSupportSession({
        clubId: club.id,
        reason: supportReason().trim(),
        requestId,
      });
      supportClub.set(null);
      list.tell(list.texts.supportStarted(club.name));
      (opened ?? window).location.replace(getSupportAppUrl(appOrigin(location), session.id, handoffCode));
    }, list.explained(list.texts.supportFailed()));
    if (!isOpened) opened?.close();
  }

  return {
    supportClub: supportClub.asReadonly(),
    supportReason: supportReason.asReadonly(),
    openingSupport: opening.busy,
    canStartSupport,
    requestSupport,
    closeSupport,
    onSupportReasonInput: (event: Event) => supportReason.set(typedText(event)),
    startSupport,
  };
}

function openWaitingWindow(title: string, body: string): Window | null {
  const opened = window.open('', '_blank');
  if (!opened) return null;
  // The club's pages must not access the platform's window.
  opened.opener = null;
  opened.document.title = title;
  opened.document.body.textContent = body;
  return opened;
}
