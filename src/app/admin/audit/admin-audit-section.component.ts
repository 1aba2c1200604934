import { Component, computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import type { AdminAuditLog } from '../../core/data/clubs/admin-audit-log.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { AppLanguageService } from '../../core/language/app-language.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { AdminAuditLogListComponent } from './admin-audit-log-list.component';
import { auditItems } from './audit-items.rules';
import { auditTexts } from './audit.texts';

/** Audit log of the selected league. */
@Component({
  selector: 'app-admin-audit-section',
  imports: [AdminAuditLogListComponent],
  template: `
    <section class="card" aria-labelledby="audit-title">
      <div class="head">
        <div>
          <p class="eyebrow">{{ texts().eyebrow }}</p>
          <h2 class="card-title" id="audit-title">{{ texts().title }}</h2>
          <p class="soft explains">{{ texts().description }}</p>
        </div>
        <button type="button" class="button quiet small" [disabled]="loading()" (click)="refresh()">
          {{ loading() ? texts().refreshing : texts().refresh }}
        </button>
      </div>
    </section>
    <app-admin-audit-log-list
      [loading]="loading()"
      [error]="error()"
      [items]="items()"
      [loadingLabel]="texts().loading"
      [emptyTitle]="texts().emptyTitle"
      [emptyBody]="texts().emptyBody"
      [actorLabel]="texts().actor"
      [targetLabel]="texts().target"
      (retried)="refresh()"
    />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--card-gap);
    }

    .head {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-3);
    }

    .head > button {
      flex: none;
    }

    @media (width <= 760px) {
      .head {
        display: grid;
        justify-items: start;
      }
    }
  `,
})
export class AdminAuditSectionComponent {
  private readonly reads = inject(FirebaseReadService);
  private readonly language = inject(AppLanguageService).language;
  private readonly selectedLeague = inject(LeagueContextService).selectedLeague;

  private readonly leagueId = computed(() => this.selectedLeague()?.id);
  private readonly refreshes = signal(0);
  private readonly running = signal<object | undefined>(undefined);
  // The loaded entries of the audit log. They are reset when the league changes.
  private readonly logs = linkedSignal<string | undefined, readonly AdminAuditLog[]>({
    source: this.leagueId,
    computation: () => [],
  });
  private readonly failure = linkedSignal<string | undefined, string | null>({
    source: this.leagueId,
    computation: () => null,
  });

  protected readonly texts = computed(() => auditTexts[this.language()]);
  readonly loading = computed(() => this.running() !== undefined);
  readonly error = this.failure.asReadonly();
  readonly items = computed(() => auditItems(this.logs(), this.language()));

  constructor() {
    effect((onCleanup) => {
      this.leagueId();
      this.refreshes();
      const start = setTimeout(() => void untracked(() => this.loadLogs()));
      onCleanup(() => clearTimeout(start));
    });
  }

  refresh(): void {
    this.refreshes.update((count) => count + 1);
  }

  async loadLogs(): Promise<void> {
    const leagueId = this.leagueId();
    const load = leagueId ? {} : undefined;
    this.running.set(load);
    this.failure.set(null);
    if (!leagueId || !load) return this.logs.set([]);
    const isWanted = () => this.running() === load && this.leagueId() === leagueId;
    try {
      const logs = await this.reads.getAdminAuditLogsForLeague(leagueId, 100);
      if (isWanted()) this.logs.set(logs);
    } catch (error) {
      if (isWanted()) this.failure.set(failureText(error, this.texts().unknownError));
    } finally {
      if (this.running() === load) this.running.set(undefined);
    }
  }
}
