import { Component, computed, inject, signal } from '@angular/core';

import { FirebaseReadService } from '../../core/data/firebase-read.service';
import type { UndeliveredMail } from '../../core/data/mails/undelivered-mail.record';
import { AppLanguageService } from '../../core/language/app-language.service';
import { dateFormat } from '../../core/language/date-format';
import { undeliveredMailsTexts } from './undelivered-mails.texts';

/** Lists mails that could not be delivered. Hidden if there are none. */
@Component({
  selector: 'app-undelivered-mails',
  template: `
    @if (rows().length > 0) {
      <section class="card">
        <div>
          <h2 class="card-title">{{ texts().title }}</h2>
          <p class="small soft">{{ texts().hint }}</p>
        </div>
        <ul>
          @for (mail of rows(); track mail.id) {
            <li>
              <p>
                <strong>{{ mail.to }}</strong>
                <span class="small soft">{{ mail.when }}</span>
                <span class="pill" [class.bad]="mail.isGivenUp" [class.warn]="!mail.isGivenUp">{{ mail.state }}</span>
              </p>
              <p>{{ mail.cause }}</p>
              <p class="small soft" translate="no">{{ mail.reason }}</p>
            </li>
          }
        </ul>
      </section>
    }
  `,
  styles: `
    section {
      padding-bottom: 0;
    }
    li {
      padding: var(--space-3) 0;
      border-top: 1px solid var(--line);
      overflow-wrap: anywhere;
    }
    li > p:first-child {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-1) var(--space-3);
    }
  `,
})
export class UndeliveredMailsComponent {
  private readonly read = inject(FirebaseReadService);
  private readonly languages = inject(AppLanguageService);
  private readonly mails = signal<readonly UndeliveredMail[]>([]);

  protected readonly texts = computed(() => this.languages.resolve(undeliveredMailsTexts));
  protected readonly rows = computed(() => {
    const { causes, givenUp, triesAgain } = this.texts();
    const times = dateFormat(this.languages.language(), {
      day: '2-digit',
      month: 'short',
      year: 'numeric',
      hour: '2-digit',
      minute: '2-digit',
    });
    return this.mails().map((mail) => ({
      ...mail,
      cause: causes[mail.cause],
      state: mail.isGivenUp ? givenUp : triesAgain,
      when: times.format(new Date(mail.failedAt)),
    }));
  });

  constructor() {
    this.read.getUndeliveredMails().then(
      (found) => this.mails.set(found),
      (failure: unknown) => console.error('Failed to read the undelivered mails:', failure),
    );
  }
}
