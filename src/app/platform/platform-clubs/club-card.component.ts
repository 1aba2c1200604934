/*
 * Shows one club with its owner, figures and status, and offers the actions that fit this status.
 * The card changes nothing itself: data comes in through inputs, and each button only emits an
 * event for the parent to handle.
 */
import { Component, computed, input, output } from '@angular/core';

import { clubInitials } from '../../core/names/initials';
import type { PlatformClubSummary } from '../../core/rights/platform-admin.service';
import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { LogoComponent } from '../../shared/logo.component';

@Component({
  selector: 'app-club-card',
  imports: [PhrasePipe, LogoComponent],
  host: { '[class.suspended]': 'suspended()' },
  template: `
    @let shown = club();
    <app-logo [initials]="clubInitials(shown.name)" [url]="shown.logoUrl" [alt]="shown.name" />
    <div class="name">
      <h3>
        <span>{{ shown.name }}</span> <span class="pill" [class]="tone()">{{ statusLabel() }}</span>
      </h3>
      <p class="small soft" translate="no">{{ shown.slug }}</p>
    </div>
    <div class="owner small">
      <p class="soft">Club Owner</p>
      <p class="strong">{{ shown.ownerDisplayName || ('Sem nome' | phrase) }}</p>
      <p class="soft">{{ shown.ownerEmail || ('Email por definir' | phrase) }}</p>
    </div>
    <p class="figure numbers">
      <strong>{{ shown.leagueCount }}</strong> <span>ligas</span>
    </p>
    <p class="figure numbers">
      <strong>{{ shown.playerCount }}</strong> <span>jogadores</span>
    </p>
    <p class="created small soft">{{ 'Criado {0}' | phrase: created() }}</p>
    <div class="actions">
      @if (!shown.ownerHasSignedIn && shown.ownerEmail) {
        <button type="button" class="act" [disabled]="resendingId() !== ''" (click)="resend.emit()">
          {{ (resendingId() === shown.id ? 'A enviar...' : 'Reenviar convite') | phrase }}
        </button>
      }
      <button type="button" class="act support" [disabled]="leaving()" (click)="support.emit()">
        Abrir em suporte
      </button>
      <button type="button" class="act" [class.good]="suspended()" [disabled]="leaving()" (click)="changeStatus.emit()">
        {{ (suspended() ? 'Reativar' : 'Suspender') | phrase }}
      </button>
      @if (suspended()) {
        <button type="button" class="act bad" (click)="remove.emit()">Apagar definitivamente</button>
      }
    </div>
  `,
  styleUrl: './club-card.component.css',
})
export class ClubCardComponent {
  /**
   * Templates can reach only members of the class, so the imported function needs this field.
   */
  protected readonly clubInitials = clubInitials;
  readonly club = input.required<PlatformClubSummary>();
  readonly statusLabel = input.required<string>();
  readonly created = input.required<string>();
  /**
   * The id of the club whose invitation is being sent. Any id disables the button, so cards that
   * share this value allow one sending at a time, but only the card with that id shows the
   * progress text.
   */
  readonly resendingId = input.required<string>();
  /**
   * The events carry no value, so the parent must know from the card which club is meant.
   */
  readonly resend = output();
  readonly support = output();
  readonly changeStatus = output();
  readonly remove = output();

  /**
   * Also decides whether the button for final deletion is there: a club has to be suspended first.
   */
  protected readonly suspended = computed(() => this.club().status === 'suspended');
  /**
   * Disables support and the change of status once deletion is pending.
   */
  protected readonly leaving = computed(() => this.club().status === 'pending_deletion');
  /**
   * The CSS class of the status pill: "provisioning" gives "warn", for example.
   */
  protected readonly tone = computed(
    () => ({ active: 'good', provisioning: 'warn', suspended: 'bad', pending_deletion: 'bad' })[this.club().status],
  );
}
