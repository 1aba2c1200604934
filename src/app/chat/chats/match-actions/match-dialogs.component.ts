import { Component, computed, inject, input } from '@angular/core';

import { translateRoundAndDivisionLabels } from '../../../core/language/competition-label.rules';
import { calledNames } from '../../../core/names/called-names.rules';
import { listedName, nameMarker } from '../../../core/names/alike-names.rules';
import { buildInitials } from '../../../core/names/initials';
import { isRealUserId, personIdOf } from '../../../core/names/person-id.rules';
import { workflowTexts } from '../../../domain/match-workflow/messages/workflow.texts';
import { MatchPeopleService } from '../../../domain/matches/match-people.service';
import { slotLabelOf } from '../../../domain/matches/match-words.rules';
import { DialogComponent } from '../../../shared/dialog.component';
import { FeedbackLinesComponent } from '../../../shared/feedback-lines.component';
import { LoadFailedComponent } from '../../../shared/load-failed.component';
import { PersonComponent } from '../../../shared/person.component';
import { ResultSheetComponent } from '../../../shared/result-sheet.component';
import type { TypedGames } from '../../../shared/score-fields.component';
import { ValueDirective } from '../../../shared/value.directive';
import type { ChatsTopic } from '../chats.topic';
import { ChatPlayerAvatarService } from '../people/chat-player-avatar.service';

@Component({
  selector: 'app-match-dialogs',
  imports: [
    DialogComponent,
    FeedbackLinesComponent,
    LoadFailedComponent,
    PersonComponent,
    ResultSheetComponent,
    ValueDirective,
  ],
  templateUrl: './match-dialogs.component.html',
  styleUrl: './match-dialogs.component.css',
})
export class MatchDialogsComponent {
  readonly chats = input.required<ChatsTopic>();

  protected readonly avatars = inject(ChatPlayerAvatarService);
  private readonly people = inject(MatchPeopleService);
  protected readonly teams = computed(() => {
    const { teamA, teamB } = this.chats().scene.texts();
    const match = this.chats().match.activeMatch();
    if (!match) return [teamA, teamB];
    const [a1, a2, b1, b2] = calledNames(this.people.of(match).map(({ name }) => name));
    return [`${a1} / ${a2}`, `${b1} / ${b2}`];
  });
  protected readonly currentSlot = computed(() => {
    const { match, scene } = this.chats();
    const [language, shown] = [scene.language(), match.activeMatch()];
    const { currentSlot, openSlot } = workflowTexts[language];
    return shown?.scheduledDate && currentSlot(slotLabelOf(shown, language, openSlot));
  });
  protected readonly sets = computed(() => {
    const { result, scene } = this.chats();
    return result.matchResultSetScores().map((set, index) => ({ ...set, label: scene.texts().set(index + 1) }));
  });
  protected readonly candidates = computed(() => {
    const { substitutes, scene, match } = this.chats();
    const divisions = new Map(scene.activeSeasonDivisions().map(({ id, name }) => [id, name]));
    const called = nameMarker(match.members().map((member) => listedName(member, divisions.get(member.divisionId))));
    return substitutes.filteredSubstituteCandidates().map((candidate) => {
      const { displayName, nickname = '', userId, avatarUrl } = candidate.member;
      const division = translateRoundAndDivisionLabels(candidate.division.name, scene.language());
      return {
        candidate,
        name: translateRoundAndDivisionLabels(called(personIdOf(candidate.member), displayName), scene.language()),
        initials: buildInitials(displayName),
        avatarUrl: this.avatars.getAvatarUrl({ userId, displayName, explicitAvatarUrl: avatarUrl }),
        division,
        isBusy: candidate.ownMatch !== undefined,
        meta: [
          nickname.trim(),
          candidate.ownMatch
            ? scene.texts().playsAt(candidate.ownMatch.scheduledStartTime ?? '')
            : scene.texts().eligible,
          !isRealUserId(userId) && scene.texts().noAccount,
        ]
          .filter(Boolean)
          .join(' · '),
        isSelected: candidate.member.id === substitutes.substitutePickerSelectedMemberId(),
      };
    });
  });

  protected type({ place, side, event }: TypedGames): void {
    this.chats().result.updateMatchResultSetScore(place, side, (event.target as HTMLInputElement).value);
  }
}
