import { afterNextRender, Component, computed, inject, Injector, signal } from '@angular/core';
import { ActivatedRoute, RouterLink, type Params } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';

import { AppLanguageService } from '../../core/language/app-language.service';
import { normalizeClubInviteShortCode } from '../../core/data/clubs/club-invite.record';
import { authTexts } from '../auth.texts';
import { endedInviteText } from '../ended-invite.rules';
import { EntryHeadComponent } from '../entry-head.component';
import type { InvitePreview } from '../player-invite-acceptance.service';
import { inviteLandingTexts } from './invite-landing.texts';

/** Explains an invitation to people without the app, and shows its code. */
@Component({
  selector: 'app-invite-landing',
  imports: [EntryHeadComponent, IonContent, RouterLink],
  templateUrl: './invite-landing.page.html',
  styleUrls: ['../auth-page.css', './invite-landing.page.css'],
})
export class InviteLandingPage {
  private readonly languages = inject(AppLanguageService);
  protected readonly texts = computed(() => this.languages.resolve(inviteLandingTexts));
  protected readonly words = computed(() => this.languages.resolve(authTexts));

  readonly inviteCode: string;
  /** Passes the invitation on to the sign-in page. */
  protected readonly loginQuery: Params;

  private readonly injector = inject(Injector);
  /** The invitation. It is loaded in the background, because the rest of the page also works offline. */
  private readonly invite = signal<Pick<InvitePreview, 'status' | 'clubName' | 'invitedBy'> | null>(null);
  private readonly isUnknownCode = signal(false);
  protected readonly caption = computed(() =>
    [this.texts().eyebrow, this.invite()?.clubName].filter(Boolean).join(' · '),
  );
  protected readonly ended = computed(() => {
    const [invite, words] = [this.invite(), this.words()];
    if (this.isUnknownCode()) return words.inviteNotFound;
    return invite && endedInviteText(words, invite);
  });

  constructor() {
    const { paramMap: path, queryParamMap: query } = inject(ActivatedRoute).snapshot;
    this.inviteCode = normalizeClubInviteShortCode(path.get('code') ?? query.get('code') ?? '');
    const wanted = {
      invite: query.get('invite') ?? query.get('token'),
      clubInviteId: query.get('clubInviteId'),
      code: this.inviteCode,
    };
    this.loginQuery = Object.fromEntries(Object.entries(wanted).filter(([, value]) => value));
    afterNextRender(() => void this.findInvite(wanted.invite, wanted.clubInviteId).catch(() => undefined));
  }

  private async findInvite(token: string | null, clubInviteId: string | null): Promise<void> {
    if (!token && !this.inviteCode) return;
    const { PlayerInviteAcceptanceService } = await import('../player-invite-acceptance.service');
    const invites = this.injector.get(PlayerInviteAcceptanceService);
    const found = await (token
      ? invites.getInvitePreview(token, clubInviteId ?? '')
      : invites.lookUpInviteCode(this.inviteCode));
    this.invite.set(found);
    this.isUnknownCode.set(!token && !found);
  }

  async copyCode(): Promise<void> {
    try {
      await navigator.clipboard.writeText(this.inviteCode);
    } catch {
      window.prompt(this.texts().copyPrompt, this.inviteCode);
    }
  }
}
