import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { ActivatedRoute, RouterLink, type Params } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';

import { AppLanguageService } from '../../core/language/app-language.service';
import { normalizeClubInviteShortCode } from '../../core/data/clubs/club-invite.record';
import { EntryHeadComponent } from '../entry-head.component';
import { inviteLandingTexts } from './invite-landing.texts';

/** Explains an invitation to somebody who may not have the app yet, and keeps its code in sight. */
@Component({
  selector: 'app-invite-landing',
  imports: [EntryHeadComponent, IonContent, RouterLink],
  templateUrl: './invite-landing.page.html',
  styleUrls: ['../auth-page.css', './invite-landing.page.css'],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InviteLandingPage {
  private readonly languages = inject(AppLanguageService);
  protected readonly texts = computed(() => this.languages.resolve(inviteLandingTexts));

  readonly inviteCode: string;
  /** What the sign-in page needs to know of the invitation. */
  protected readonly loginQuery: Params;

  constructor() {
    const { paramMap: path, queryParamMap: query } = inject(ActivatedRoute).snapshot;
    this.inviteCode = normalizeClubInviteShortCode(path.get('code') ?? query.get('code') ?? '');
    const wanted = {
      invite: query.get('invite') ?? query.get('token'),
      clubInviteId: query.get('clubInviteId'),
      code: this.inviteCode,
    };
    this.loginQuery = Object.fromEntries(Object.entries(wanted).filter(([, value]) => value));
  }

  async copyCode(): Promise<void> {
    try {
      await navigator.clipboard.writeText(this.inviteCode);
    } catch {
      window.prompt(this.texts().copyPrompt, this.inviteCode);
    }
  }
}
