import { Location } from '@angular/common';
import {
  Component,
  computed,
  DOCUMENT,
  effect,
  ElementRef,
  inject,
  signal,
  untracked,
  viewChild,
  type OnInit,
} from '@angular/core';
import { ActivatedRoute, Router, RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { chevronBackOutline } from 'ionicons/icons';

import { extractLeagueIdFromDivisionId } from '../../core/names/competition-id.rules';
import { clock } from '../../core/tools/clock';
import { nextStepOf, nextStepTexts } from '../../domain/match-workflow/requests/next-step.rules';
import { canChooseSubstitute } from '../../domain/match-workflow/requests/substitute-requests.rules';
import { MatchCourtLineupComponent } from '../../shared/match-court-lineup.component';
import { DoorCodeDialogComponent } from './door-code-dialog.component';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { ScoreBoardComponent } from '../../shared/score-board.component';
import { LoadFailedComponent } from '../../shared/load-failed.component';
import { SlowLineComponent } from '../../shared/slow-line.component';
import { ImpactCardComponent } from './impact-card.component';
import type { MenuItem } from '../../shared/layers/menu.component';
import { MatchActionsComponent } from './match-actions.component';
import { matchApprovalsTopic } from './result/match-approvals.topic';
import { matchChatTopic } from './match-chat.topic';
import { matchFeedbackTopic } from './match-feedback.topic';
import { matchImpactTopic } from './match-impact.topic';
import { matchLabelsTopic } from './match-labels.topic';
import { matchPublicationTopic } from './match-publication.topic';
import { matchResultTopic } from './result/match-result.topic';
import { matchSceneTopic } from './match-scene.topic';
import { matchScheduleTopic } from './schedule/match-schedule.topic';
import { matchStoreTopic } from './match-store.topic';
import { PublicationDialogComponent } from './publication-dialog.component';
import { ResultDialogComponent } from './result/result-dialog.component';
import { ResultHistoryComponent } from './result/result-history.component';
import { ScheduleDialogComponent } from './schedule/schedule-dialog.component';
import { slotSuggestionsTopic } from './schedule/slot-suggestions.topic';
import { ValidationDialogComponent } from './result/validation-dialog.component';

/** The action for each value of the query parameter `focus`. */
const actOfFocus: Readonly<Record<string, string>> = {
  submit: 'submit',
  conflict: 'submit',
  validate: 'validate',
  answer_date: 'chat',
  choose_substitute: 'substitute',
  set_date: 'schedule',
  scheduling: 'schedule',
  availability_conflict: 'schedule',
  manual_override: 'schedule',
};

/** One match: players settle its result, and managers set its time, court and door code. */
@Component({
  selector: 'app-match-detail',
  imports: [
    DoorCodeDialogComponent,
    FeedbackLinesComponent,
    ScoreBoardComponent,
    ImpactCardComponent,
    IonContent,
    IonHeader,
    IonIcon,
    IonTitle,
    IonToolbar,
    LoadFailedComponent,
    MatchActionsComponent,
    MatchCourtLineupComponent,
    PublicationDialogComponent,
    ResultDialogComponent,
    ResultHistoryComponent,
    RouterLink,
    ScheduleDialogComponent,
    SlowLineComponent,
    ValidationDialogComponent,
  ],
  templateUrl: './match-detail.page.html',
  styleUrl: './match-detail.page.css',
})
export class MatchDetailPage implements OnInit {
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  private readonly location = inject(Location);
  private readonly document = inject(DOCUMENT);
  private readonly shown = signal(false);
  private readonly page = viewChild<ElementRef<HTMLElement>>('page');

  readonly divisionId = this.route.snapshot.paramMap.get('divisionId') ?? '';
  readonly matchId = this.route.snapshot.paramMap.get('matchId') ?? '';
  readonly divisionDetailUrl = '/app/league';
  private readonly wantedAct = signal<string | undefined>(undefined);

  readonly scene = matchSceneTopic(this.divisionId, this.matchId);
  readonly labels = matchLabelsTopic(this.scene);
  readonly feedback = matchFeedbackTopic(this.scene, {
    showsSuccess: () => this.showsOutcome(),
    showsError: () =>
      this.showsOutcome() ||
      this.result.unsentResult()?.canSend === true ||
      this.result.resultModalOpen() ||
      this.approvals.validateResultModalOpen(),
    showsNote: () => {
      const page = this.page()?.nativeElement;
      return !!page && page.getBoundingClientRect().top >= page.parentElement!.getBoundingClientRect().top;
    },
    closeSaved: () => {
      this.schedule.closeEditMatchModal();
      this.schedule.closeEntryCodeModal();
    },
  });
  protected readonly store = matchStoreTopic(this.scene);
  readonly chat = matchChatTopic(this.scene, this.labels, this.feedback);
  readonly result = matchResultTopic(this.scene, this.feedback, this.chat);
  readonly impact = matchImpactTopic(this.scene, this.labels, this.result.shownScore);
  readonly approvals = matchApprovalsTopic(this.scene, this.feedback, this.chat, this.result, this.shown);
  readonly schedule = matchScheduleTopic(this.scene, this.labels, this.feedback, this.chat);
  readonly suggestions = slotSuggestionsTopic(this.scene, this.schedule);
  readonly publication = matchPublicationTopic(this.scene, this.labels, this.feedback);

  protected readonly backIcon = chevronBackOutline;
  protected readonly matchActionsOpen = signal(false);
  protected readonly hasAnyUnsavedChanges = computed(
    () =>
      this.result.hasUnsavedOverride() ||
      this.schedule.hasUnsavedScheduleChanges() ||
      this.schedule.hasUnsavedEntryCodeChanges(),
  );
  protected readonly actions = computed((): readonly MenuItem[] => {
    const texts = this.scene.uiText();
    const isManager = this.scene.canManageMatch() && !this.scene.isUnplayed();
    const actions = [
      {
        id: 'chat',
        isOffered: this.chat.canShowMatchChatCard(),
        label: this.chat.getMatchChatOpenLabel(),
        disabled: this.chat.openingMatchChat(),
        run: this.chat.openOrCreateMatchChat,
      },
      {
        id: 'publish',
        isOffered: this.scene.canManageResults() && this.publication.canPublish(),
        label: texts.publishMatchLabel,
        run: this.publication.openPublicationModalFromActions,
      },
      {
        id: 'submit',
        isOffered: this.scene.canSubmitResult(),
        label: texts.submitResultLabel,
        run: this.result.openResultModalFromActions,
      },
      {
        id: 'substitute',
        // Admins can ask for a substitute in the chat, too.
        isOffered:
          canChooseSubstitute(this.scene.requests()) ||
          (this.scene.isOpen() && this.scene.requests().scene.viewer?.rights.choosesPlayers === true),
        label: nextStepTexts[this.scene.language()].choose_substitute,
        run: this.chat.chooseSubstituteInChat,
      },
      { id: 'schedule', isOffered: isManager, label: texts.changeDateLabel, run: () => this.openSchedule() },
      {
        id: 'door',
        isOffered: isManager,
        label: texts.editEntryCodeLabel,
        run: this.schedule.openEntryCodeModalFromActions,
      },
      {
        id: 'accept',
        isOffered: this.approvals.canAcceptSubmittedResult(),
        label: texts.acceptResultLabel,
        disabled: this.feedback.saving(),
        accent: true,
        run: this.approvals.acceptSubmittedResultFromActions,
      },
      {
        id: 'validate',
        isOffered: this.scene.canShowValidateResultAction(),
        label: texts.validateResultLabel,
        accent: true,
        run: this.approvals.openValidateResultModalFromActions,
      },
    ];
    return actions.filter(({ isOffered }) => isOffered);
  });

  /** The user's next step. Excludes accepting a result, which has its own card. */
  protected readonly nextStep = computed(() => {
    const step = nextStepOf(this.scene.requests(), clock.now());
    const label = step && nextStepTexts[this.scene.language()][step];
    if (this.scene.canShowValidateResultAction()) {
      const { validateResultLabel } = this.scene.uiText();
      return { label: validateResultLabel, run: this.approvals.openValidateResultModalFromActions };
    }
    if (step === 'submit' && !this.result.unsentResult()) return { label, run: this.result.openResultModalFromActions };
    if (step === 'set_date') return { label, run: () => this.openSchedule() };
    if (step === 'answer_date') return { label, run: this.chat.answerDateInChat, isInChat: true };
    if (step === 'choose_substitute') return { label, run: this.chat.chooseSubstituteInChat, isInChat: true };
    return undefined;
  });

  constructor() {
    // A link with `focus` opens its action at once.
    effect(() => {
      const wanted = this.shown() && this.scene.match() ? this.wantedAct() : undefined;
      const act = wanted && this.actions().find(({ id }) => id === wanted);
      if (!act) return;
      this.wantedAct.set(undefined);
      // Remove the parameter: going back or reloading must not open the action again.
      this.location.replaceState(this.location.path().split('?', 1)[0] ?? '', '', this.location.getState());
      untracked(() => act.run());
    });
  }

  ngOnInit(): void {
    this.ensureRouteMatchesSelectedLeague();
  }

  ionViewWillEnter(): void {
    // Ionic keeps the page alive, so read the parameter on every entry.
    this.wantedAct.set(actOfFocus[this.route.snapshot.queryParamMap.get('focus') ?? '']);
    if (this.wantedAct() === 'schedule') {
      setTimeout(() => this.document.getElementById('schedule-section')?.scrollIntoView({ behavior: 'smooth' }), 50);
    }
    this.shown.set(true);
    this.store.load();
    this.ensureRouteMatchesSelectedLeague();
  }

  ionViewWillLeave(): void {
    this.shown.set(false);
  }

  /** Opens the previous page, or the division if the user came directly through a link. */
  protected goBack(): void {
    if (this.router.lastSuccessfulNavigation()?.previousNavigation) this.location.back();
    else void this.router.navigateByUrl(this.divisionDetailUrl);
  }

  private openSchedule(): void {
    this.schedule.openEditMatchModalFromActions();
    void this.suggestions.loadAvailability();
  }

  /** Opens the league page instead if the link points to a match of another league than the selected one. */
  private ensureRouteMatchesSelectedLeague(): void {
    const leagueId = extractLeagueIdFromDivisionId(this.divisionId);
    const selected = this.scene.selectedLeague();
    if (selected && leagueId !== undefined && leagueId !== selected.id) void this.router.navigate(['/app/league']);
  }

  /** Whether a card or dialog that shows success and error messages is open. */
  private showsOutcome(): boolean {
    return (
      this.approvals.canAcceptSubmittedResult() ||
      this.schedule.editMatchModalOpen() ||
      this.schedule.entryCodeModalOpen()
    );
  }
}
