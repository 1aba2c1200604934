import { Component, computed, inject, type OnInit } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';

import { AppLanguageService } from '../../core/language/app-language.service';
import type { PlatformClubSummary } from '../../core/rights/platform-admin.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { StaticUiTranslationDirective } from '../../i18n/static-ui/static-ui-translation.directive';
import { BrandWordmarkComponent } from '../../shared/brand-wordmark.component';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { LoadFailedComponent } from '../../shared/load-failed.component';
import { ClubCardComponent } from './club-card.component';
import { clubCreationTopic } from './club-creation.topic';
import { clubListTopic } from './club-list.topic';
import { clubStatusTopic } from './club-status.topic';
import { formatDate, statusLabel } from './clubs.rules';
import { CreateClubDialogComponent } from './create-club-dialog.component';
import { DeleteClubDialogComponent } from './delete-club-dialog.component';
import { StatusDialogComponent } from './status-dialog.component';
import { SupportDialogComponent } from './support-dialog.component';
import { supportStartTopic } from './support-start.topic';
import { UndeliveredMailsComponent } from './undelivered-mails.component';

/** All clubs of the service, for platform admins. */
@Component({
  selector: 'app-platform-clubs',
  imports: [
    PhrasePipe,
    BrandWordmarkComponent,
    ClubCardComponent,
    CreateClubDialogComponent,
    DeleteClubDialogComponent,
    FeedbackLinesComponent,
    IonContent,
    LoadFailedComponent,
    StatusDialogComponent,
    SupportDialogComponent,
    StaticUiTranslationDirective,
    UndeliveredMailsComponent,
  ],
  templateUrl: './platform-clubs.page.html',
  styleUrl: './platform-clubs.page.css',
})
export class PlatformClubsPage implements OnInit {
  private readonly auth = inject(FirebaseAuthService);
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  private readonly languages = inject(AppLanguageService);

  protected readonly list = clubListTopic();
  protected readonly creation = clubCreationTopic(this.list);
  protected readonly status = clubStatusTopic(this.list);
  protected readonly support = supportStartTopic(this.list);

  protected readonly dialogOpen = computed(
    () =>
      this.creation.createOpen() ||
      this.status.statusClub() !== null ||
      this.status.deleteClub() !== null ||
      this.support.supportClub() !== null,
  );

  ngOnInit(): void {
    if (this.route.snapshot.queryParamMap.get('support') === 'ended') this.list.tell(this.list.texts.supportEnded());
    void this.list.loadClubs();
  }

  statusLabel(club: PlatformClubSummary): string {
    return statusLabel(club, this.languages.translate);
  }

  formatDate(value: string | undefined): string {
    return formatDate(value, this.languages.language());
  }

  async signOut(): Promise<void> {
    await this.auth.signOutCurrentUser();
    await this.router.navigateByUrl('/platform/login', { replaceUrl: true });
  }
}
