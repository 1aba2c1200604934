import { Component, computed, input, output } from '@angular/core';

import { initialsOf } from '../../../core/names/initials';
import { besideNickname } from '../../../core/names/alike-names.rules';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { TranslatedDialogComponent } from '../../../shared/translated-dialog.component';
import { FieldComponent } from '../../../shared/field.component';
import { PersonComponent } from '../../../shared/person.component';
import type { PlayerDirectoryItem } from '../people/directory.rules';
import type { PlayersHost } from '../players-host';
import type { JoinRequestsTopic } from './join-requests.topic';
import { joinRequestsTexts } from './join-requests.texts';

/** Accepts a join request by linking the account to an existing player or to a new one. */
@Component({
  selector: 'app-join-resolution-dialog',
  imports: [PhrasePipe, TranslatedDialogComponent, FieldComponent, PersonComponent],
  template: `
    @let words = texts();
    @let request = topic().resolved();
    @let isResolving = topic().resolvingId() !== '';
    <app-translated-dialog
      [eyebrow]="words.request"
      [heading]="words.heading"
      [closeLabel]="words.close"
      [open]="request !== undefined"
      [locked]="isResolving"
      (closed)="topic().closeClubJoinResolutionModal()"
    >
      <ng-template>
        @if (request) {
          <p class="who">
            <app-person
              [name]="request.displayName"
              [userId]="request.userId"
              [initials]="initialsOf(request.displayName, 'P')"
              [size]="44"
            />
            <span>{{ request.displayName }} · {{ request.email || ('Email não disponível' | phrase) }}</span>
          </p>
        }
        @if (topic().dialogError(); as error) {
          <p class="notice bad" role="alert">{{ error }}</p>
        }
        @if (topic().preview(); as preview) {
          @if (preview.blockedReason; as reason) {
            <p class="notice warn">{{ reason }}</p>
          }
          @if (topic().requiredPlayer(); as player) {
            <div class="notice good">
              <strong><span aria-hidden="true">✓</span> {{ words.exactMatch }}</strong>
              <p>
                {{ words.exactMatchBefore }} <b>{{ player.called }}</b>{{ words.exactMatchAfter }}
              </p>
            </div>
          } @else if (!preview.blockedReason) {
            <div class="modes">
              @for (option of modes(); track option.mode) {
                <button
                  type="button"
                  class="option"
                  [attr.aria-pressed]="topic().mode() === option.mode"
                  [disabled]="option.mode === 'create' ? !preview.canCreate : preview.candidates.length === 0"
                  (click)="topic().selectClubJoinResolutionMode(option.mode)"
                >
                  <strong>{{ option.label }}</strong>
                  <span class="small soft">{{ option.body }}</span>
                </button>
              }
            </div>
          }
          @if (topic().mode() === 'associate' && preview.candidates.length > 0) {
            @if (!preview.requiredPlayerId) {
              <app-field [label]="words.search" [placeholder]="words.searchPlaceholder" [(value)]="topic().query" />
            }
            <div class="candidates">
              @for (candidate of topic().filteredClubJoinCandidates(); track candidate.id) {
                <button
                  type="button"
                  class="option candidate"
                  [attr.aria-pressed]="topic().playerId() === candidate.id"
                  [disabled]="preview.requiredPlayerId !== undefined && preview.requiredPlayerId !== candidate.id"
                  (click)="topic().selectClubJoinCandidate(candidate.id)"
                >
                  <app-person
                    [name]="candidate.displayName"
                    [initials]="initialsOf(candidate.displayName, 'P')"
                    [size]="36"
                  />
                  <span class="about">
                    <strong>{{ nameOf(candidate) }}</strong>
                    <span class="soft small">
                      {{ candidate.nickname || words.noNickname }}{{ candidate.email ? ' · ' + candidate.email : '' }}
                    </span>
                    <span class="small">{{ candidate.matchLabel | phrase }}</span>
                  </span>
                </button>
              } @empty {
                @if (topic().unavailable().length === 0) {
                  <p class="state">{{ words.noMatch }}</p>
                }
              }
            </div>
          }
          @for (player of topic().unavailable(); track player.identityKey) {
            <div class="notice warn unavailable">
              <strong>{{ nameOf(player) }}</strong>
              <p class="small">
                {{ player.isGloballyDisabled ? words.isDisabled : words.hasAccount(player.email ?? '') }}
              </p>
              <button
                type="button"
                class="button quiet"
                [attr.aria-label]="words.openCard + ': ' + player.called"
                (click)="cardWanted.emit(player)"
              >
                {{ words.openCard }}
              </button>
            </div>
          }
          @if (topic().mode() === 'create' && preview.canCreate && !preview.requiredPlayerId) {
            <div class="notice">
              <strong>{{ words.newCard }}</strong>
              <p class="small">{{ words.newCardBody }}</p>
            </div>
          }
        } @else if (!topic().dialogError()) {
          <p class="state" role="status">{{ words.searching }}</p>
        }
        @if (topic().chosen(); as chosen) {
          <div class="notice" [class.warn]="!chosen.isNamesake" role="status">
            <p>{{ words.becomes(chosen.person, chosen.card) }}</p>
            @if (!chosen.isNamesake) {
              <strong>{{ words.otherName }}</strong>
            }
          </div>
        }
        <div class="app-dialog-foot">
          <button type="button" class="button quiet" (click)="topic().closeClubJoinResolutionModal()">
            {{ words.cancel }}
          </button>
          <button
            type="button"
            class="button"
            [disabled]="!topic().canConfirm()"
            (click)="topic().confirmClubJoinResolution()"
          >
            {{ isResolving ? words.saving : topic().mode() === 'create' ? words.createAndAccept : words.linkAndAccept }}
          </button>
        </div>
      </ng-template>
    </app-translated-dialog>
  `,
  styles: `
    .who {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      min-width: 0;
      overflow-wrap: anywhere;
    }

    .modes {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 200px), 1fr));
      gap: var(--space-2);
    }

    .option {
      display: grid;
      align-content: start;
      padding: var(--space-3);
      border: 1px solid var(--line);
      border-radius: var(--corner-control);
      background: var(--surface);
      text-align: left;
      overflow-wrap: anywhere;
    }

    .option[aria-pressed='true'] {
      border-color: var(--primary-line);
      background: var(--primary-wash);
    }

    .option:disabled {
      opacity: 0.55;
    }

    .unavailable {
      display: grid;
      justify-items: start;
      gap: var(--space-2);
    }

    .candidates {
      display: grid;
      gap: var(--space-2);
    }

    .candidate {
      display: flex;
      align-items: center;
      gap: var(--space-3);
    }

    .about {
      display: grid;
      min-width: 0;
    }
  `,
})
export class JoinResolutionDialogComponent {
  readonly host = input.required<PlayersHost>();
  readonly topic = input.required<JoinRequestsTopic>();
  readonly cardWanted = output<PlayerDirectoryItem>();
  protected readonly initialsOf = initialsOf;
  protected readonly texts = computed(() => joinRequestsTexts[this.host().language()]);
  protected readonly nameOf = ({ called, nickname }: { called: string; nickname?: string }): string =>
    besideNickname(called, nickname);
  protected readonly modes = computed(() => {
    const { associate, associateBody, create, createBody } = this.texts();
    return [
      { mode: 'associate', label: associate, body: associateBody },
      { mode: 'create', label: create, body: createBody },
    ] as const;
  });
}
