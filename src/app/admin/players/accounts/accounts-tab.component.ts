import { Component, computed, input, linkedSignal, output } from '@angular/core';

import { initialsOf } from '../../../core/names/initials';
import type { ClubInvite } from '../../../core/data/clubs/club-invite.record';
import { isFoundIn, searchKey } from '../../../core/names/text-keys';
import type { Phrase } from '../../../i18n/static-ui/phrase-values';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { PersonComponent } from '../../../shared/person.component';
import { growingList, ListEndComponent } from '../../shared/growing-list';
import { creationTexts } from '../creation/creation.texts';
import { bulkImportTexts } from '../creation/bulk-import.texts';
import type { PlayersHost } from '../players-host';
import { playerSearchBlob } from '../roster/roster-cards.rules';
import { rosterTexts } from '../roster/roster.texts';
import { isMissingAddress, type ClubAccountSummaryItem } from './club-accounts.rules';
import type { ClubInvitesTopic } from './club-invites.topic';
import { inviteBlockTexts } from './invite-block.texts';
import { ListLoadingComponent } from '../../shared/list-loading.component';
import { ShowAllComponent } from '../../../shared/show-all.component';
import { formatTimestamp } from '../../shared/timestamps.rules';
import { shownIn } from '../../../i18n/static-ui/translations';

@Component({
  selector: 'app-accounts-tab',
  imports: [PhrasePipe, ListEndComponent, ListLoadingComponent, PersonComponent, ShowAllComponent],
  templateUrl: './accounts-tab.component.html',
  styleUrl: './accounts-tab.component.css',
})
export class AccountsTabComponent {
  readonly host = input.required<PlayersHost>();
  readonly invites = input.required<ClubInvitesTopic>();
  readonly isLoading = input.required<boolean>();
  readonly search = input('');
  readonly creationWanted = output();
  readonly importWanted = output();

  protected readonly labels = computed(() => this.host().labels());
  protected readonly texts = computed(() => this.invites().texts());
  protected readonly captions = computed(() => inviteBlockTexts[this.host().language()]);
  protected readonly createLabel = computed(() => creationTexts[this.host().language()].open);
  protected readonly importLabel = computed(() => bulkImportTexts[this.host().language()].title);

  /** People with a pending invite since the list was opened. Their rows don't move when the invite is accepted. */
  private readonly hadPendingInvite = linkedSignal<readonly ClubAccountSummaryItem[], ReadonlySet<string>>({
    source: () => this.invites().items(),
    computation: (items, previous) => {
      const waiting = items.filter(({ inviteStatus }) => inviteStatus === 'pending').map(({ id }) => id);
      return new Set([...(previous?.value ?? []), ...waiting]);
    },
  });
  protected readonly list = growingList(
    computed(() => {
      const key = searchKey(this.search());
      return this.invites()
        .listed(this.hadPendingInvite())
        .filter((item) => isFoundIn(playerSearchBlob(item), key));
    }),
    () => this.search(),
  );
  protected readonly rows = computed(() =>
    this.list.shown().map((item) => {
      const isAnswered = item.inviteStatus === 'accepted' && this.hadPendingInvite().has(item.id);
      const invite = isAnswered ? item.invite : this.invites().getClubAccountInviteForItem(item);
      const { accountStatus, inviteStatus, noInvite } = this.texts();
      return {
        item,
        name: this.invites().nameOf(item.id),
        initials: initialsOf(item.displayName, 'P'),
        canChoose: this.invites().isClubAccountInviteSelectable(item),
        isChosen: this.invites().isClubAccountInviteSelected(item),
        account: accountStatus[item.accountStatus],
        inviteLabel: item.inviteStatus ? inviteStatus[item.inviteStatus] : noInvite,
        invite: invite?.invitationLink ? { ...invite, ...this.describe(invite), isAnswered } : undefined,
      };
    }),
  );
  protected readonly empty = computed(() =>
    this.search().trim() ? rosterTexts[this.host().language()].emptyDirectory.search.title : this.texts().summaryEmpty,
  );
  protected readonly noCandidates = computed(() => {
    const { noCandidates, missingEmails } = this.texts();
    const { length } = this.invites().items().filter(isMissingAddress);
    return length > 0 ? `${noCandidates} ${missingEmails(length)}` : noCandidates;
  });
  protected readonly createInvitesLabel = computed(() => {
    const { creating, createSelected } = this.texts();
    const progress = this.invites().progress();
    if (progress) return `${creating} ${progress.done + 1}/${progress.all}`;
    const count = this.invites().chosen().length;
    return count > 0 ? `${createSelected} (${count})` : createSelected;
  });

  private describe(invite: ClubInvite) {
    const { emailDeliveryStatus, emailLastSentAt, emailSendCount } = invite;
    const isSending = this.invites().sendingInviteId() === invite.id;
    const wasSent = Boolean(emailLastSentAt || emailSendCount);
    const created = this.dayOf(invite.createdAt);
    const sent = formatTimestamp(emailLastSentAt, this.host().language());
    const deliveries: Readonly<Record<string, Phrase>> = {
      queued: 'Email em envio',
      failed: 'Falha no último envio — podes tentar novamente',
    };
    const delivery = deliveries[emailDeliveryStatus ?? ''] ?? (sent ? 'Email enviado {0}' : undefined);
    const sendLabel: Phrase = isSending ? 'A enviar...' : wasSent ? 'Reenviar email' : 'Enviar email';
    return {
      isSending,
      lines: [created && this.texts().createdOn(created), delivery && shownIn(this.host().language(), delivery, sent)]
        .filter(Boolean)
        .join(' · '),
      sendLabel,
      canSend: Boolean(invite.email && (invite.token || invite.invitationLink)),
    };
  }

  private dayOf(text: string): string {
    const time = new Date(text);
    const format = { day: '2-digit', month: '2-digit', year: 'numeric' } as const;
    return Number.isNaN(time.getTime()) ? text : time.toLocaleDateString(this.host().language(), format);
  }
}
