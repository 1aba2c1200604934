import { Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';

import type { AppLanguage } from '../../../core/language/app-language';
import type { OverdueMatchItem } from '../lists/match-items';
import { MatchRowComponent } from '../../shared/matches/match-row.component';
import { attentionTexts } from './attention.texts';

/** A match whose time has passed without a result. */
@Component({
  selector: 'app-overdue-match',
  imports: [MatchRowComponent, RouterLink],
  template: `
    <app-match-row [item]="item()" [chip]="item().statusLabel" tone="warn" [withCourt]="false" [language]="language()">
      <p>
        <span class="soft">{{ texts().overdueScheduledSlotLabel }}:&ngsp;</span>{{ item().currentSlotLabel }}
      </p>
      <a
        row-action
        class="button quiet small"
        [routerLink]="['/app/league/division', item().divisionId, 'match', item().matchId]"
      >
        {{ texts().overdueScheduledOpenLabel }}
      </a>
    </app-match-row>
  `,
})
export class OverdueMatchComponent {
  readonly item = input.required<OverdueMatchItem>();
  readonly language = input.required<AppLanguage>();

  protected readonly texts = computed(() => attentionTexts[this.language()]);
}
