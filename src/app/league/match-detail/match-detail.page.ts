import { ChangeDetectionStrategy, Component, computed, DOCUMENT, inject, signal, type OnInit } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { chevronBackOutline } from 'ionicons/icons';

import { extractLeagueIdFromDivisionId } from '../../core/competition-id.rules';
import { MatchCourtLineupComponent } from '../../shared/match-court-lineup.component';
import { DoorCodeDialogComponent } from './door-code-dialog.component';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { ImpactCardComponent } from './impact-card.component';
import { MatchActionsComponent, type MatchAction } from './match-actions.component';
import { matchApprovalsTopic } from './match-approvals.topic';
import { matchChatTopic } from './match-chat.topic';
import { matchFeedbackTopic } from './match-feedback.topic';
import { matchImpactTopic } from './match-impact.topic';
import { matchLabelsTopic } from './match-labels.topic';
import { matchPublicationTopic } from './match-publication.topic';
import { matchResultTopic } from './match-result.topic';
import { matchSceneTopic } from './match-scene.topic';
import { matchScheduleTopic } from './match-schedule.topic';
import { matchStoreTopic } from './match-store.topic';
import { PublicationDialogComponent } from './publication-dialog.component';
import { ResultDialogComponent } from './result-dialog.component';
import { ResultHistoryComponent } from './result-history.component';
import { ScheduleDialogComponent } from './schedule-dialog.component';
import { slotSuggestionsTopic } from './slot-suggestions.topic';
import { ValidationDialogComponent } from './validation-dialog.component';

/** What links may ask the page to show first. */
const scheduleFocus = ['scheduling', 'availability_conflict', 'manual_override'];

/** One match: its players settle the result here, and managers its time, its court and its door. */
@Component({
  selector: 'app-match-detail',
  imports: [
    DoorCodeDialogComponent,
    FeedbackLinesComponent,
    ImpactCardComponent,
    IonBackButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    MatchActionsComponent,
    MatchCourtLineupComponent,
    PublicationDialogComponent,
    ResultDialogComponent,
    ResultHistoryComponent,
    ScheduleDialogComponent,
    ValidationDialogComponent,
  ],
  templateUrl: './match-detail.page.html',
  styleUrl: './match-detail.page.css',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MatchDetailPage implements OnInit {
  private readonly route = inject(ActivatedRoute).snapshot;
  private readonly router = inject(Router);
  private readonly document = inject(DOCUMENT);
  private readonly shown = signal(false);

  readonly divisionId = this.route.paramMap.get('divisionId') ?? '';
  readonly matchId = this.route.paramMap.get('matchId') ?? '';
  readonly divisionDetailUrl = '/app/league';

  protected readonly scene = matchSceneTopic(this.divisionId, this.matchId);
  protected readonly labels = matchLabelsTopic(this.scene);
  protected readonly impact = matchImpactTopic(this.scene, this.labels);
  protected readonly feedback = matchFeedbackTopic(this.scene, {
    showsSuccess: () => this.showsOutcome(),
    showsError: () => this.showsOutcome() || this.result.resultModalOpen() || this.approvals.validateResultModalOpen(),
    closeSaved: () => {
      this.schedule.closeEditMatchModal();
      this.schedule.closeEntryCodeModal();
    },
  });
  private readonly store = matchStoreTopic(this.scene, this.shown);
  protected readonly chat = matchChatTopic(this.scene, this.labels, this.feedback);
  protected readonly result = matchResultTopic(this.scene, this.store, this.feedback, this.chat);
  protected readonly approvals = matchApprovalsTopic(this.scene, this.feedback, this.chat, this.result, this.shown);
  protected readonly schedule = matchScheduleTopic(this.scene, this.labels, this.store, this.feedback, this.chat);
  protected readonly suggestions = slotSuggestionsTopic(this.scene, this.schedule);
  protected readonly publication = matchPublicationTopic(this.scene, this.labels, this.feedback);

  readonly match = this.scene.match;
  readonly saving = this.feedback.saving;
  readonly saveMessage = this.feedback.saveMessage;
  readonly saveError = this.feedback.saveError;
  readonly submitResultFromActions = this.result.submitResultFromActions;
  readonly acceptSubmittedResultFromActions = this.approvals.acceptSubmittedResultFromActions;
  readonly validateResultFromActions = this.approvals.validateResultFromActions;
  readonly rejectSubmittedResultFromValidation = this.approvals.rejectSubmittedResultFromValidation;
  readonly openOrCreateMatchChat = this.chat.openOrCreateMatchChat;
  readonly saveMatchToFirestore = this.schedule.saveMatchToFirestore;
  readonly saveEntryCodeFromActions = this.schedule.saveEntryCodeFromActions;
  readonly publishMatchFromDetails = this.publication.publishMatchFromDetails;

  protected readonly backIcon = chevronBackOutline;
  protected readonly matchActionsOpen = signal(false);
  protected readonly hasAnyUnsavedChanges = computed(
    () =>
      this.result.hasUnsavedOverride() ||
      this.schedule.hasUnsavedScheduleChanges() ||
      this.schedule.hasUnsavedEntryCodeChanges(),
  );
  protected readonly actions = computed((): readonly MatchAction[] => {
    const texts = this.scene.uiText();
    const isManager = this.scene.canManageResults();
    const when = (isOffered: boolean, action: MatchAction): MatchAction[] => (isOffered ? [action] : []);
    return [
      ...when(this.chat.canShowMatchChatCard(), {
        id: 'chat',
        label: this.chat.getMatchChatOpenLabel(),
        disabled: this.chat.openingMatchChat(),
        run: this.openOrCreateMatchChat,
      }),
      ...when(isManager, {
        id: 'publish',
        label: texts.publishMatchLabel,
        run: this.publication.openPublicationModal,
      }),
      ...when(this.scene.canSubmitMock(), {
        id: 'submit',
        label: texts.submitResultLabel,
        run: this.result.openResultModal,
      }),
      ...when(isManager, {
        id: 'schedule',
        label: texts.changeDateLabel,
        run: () => {
          this.schedule.openEditMatchModal();
          void this.suggestions.loadAvailability();
        },
      }),
      ...when(isManager, {
        id: 'door',
        label: texts.editEntryCodeLabel,
        run: this.schedule.openEntryCodeModal,
      }),
      ...when(this.approvals.canAcceptSubmittedResult(), {
        id: 'accept',
        label: texts.acceptResultLabel,
        disabled: this.saving(),
        accent: true,
        run: this.acceptSubmittedResultFromActions,
      }),
      ...when(this.scene.canShowValidateResultAction(), {
        id: 'validate',
        label: texts.validateResultLabel,
        accent: true,
        run: this.approvals.openValidateResultModal,
      }),
    ];
  });

  ngOnInit(): void {
    if (scheduleFocus.includes(this.route.queryParamMap.get('focus') ?? '')) {
      setTimeout(() => this.document.getElementById('schedule-section')?.scrollIntoView({ behavior: 'smooth' }), 50);
    }
    this.ensureRouteMatchesSelectedLeague();
  }

  ionViewWillEnter(): void {
    this.shown.set(true);
    this.store.load();
    this.ensureRouteMatchesSelectedLeague();
  }

  ionViewWillLeave(): void {
    this.shown.set(false);
  }

  /** A link may lead into a league that is not open. */
  private ensureRouteMatchesSelectedLeague(): void {
    const leagueId = extractLeagueIdFromDivisionId(this.divisionId);
    const selected = this.scene.selectedLeague();
    if (selected && leagueId !== undefined && leagueId !== selected.id) void this.router.navigate(['/app/league']);
  }

  /** The card and the dialogs that say how things ended. */
  private showsOutcome(): boolean {
    return (
      this.approvals.canAcceptSubmittedResult() ||
      this.schedule.editMatchModalOpen() ||
      this.schedule.entryCodeModalOpen()
    );
  }
}
