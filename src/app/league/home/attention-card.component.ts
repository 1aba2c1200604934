import { Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';

import { nextStepTexts } from '../../domain/match-workflow/requests/next-step.rules';
import { keptTogether } from './home-cards.rules';
import type { HomeWords } from './home-cards.texts';
import type { LeagueMatchesTopic } from './league-matches.topic';
import { LoadingPlaceComponent } from './loading-place.component';

/** The user's open tasks, and what the user is waiting for. */
@Component({
  selector: 'app-attention-card',
  imports: [LoadingPlaceComponent, RouterLink],
  host: { class: 'card', role: 'region', 'aria-labelledby': 'home-attention' },
  template: `
    @let texts = words().shared;
    <div class="head">
      <span class="mark" aria-hidden="true">!</span>
      <h2 class="card-title" id="home-attention">{{ texts.attentionTitle }}</h2>
      @if (coming() ? 0 : league().attentionItems().length; as count) {
        <span class="pill warn numbers" role="img" [attr.aria-label]="texts.pendingAlertsLabel + ': ' + count">{{
          count
        }}</span>
      }
    </div>

    @if (coming()) {
      <app-loading-place [lines]="[words().page.loadingTitle]" [height]="76" />
    } @else {
      @for (group of league().attentionGroups(); track group.id) {
        <section [class]="group.tone">
          <h3>
            <span class="dot" aria-hidden="true"></span>{{ group.title }}
            @if (group.items.length > 1) {
              <span class="count numbers">{{ group.items.length }}</span>
            }
          </h3>
          @for (item of group.items; track item.id) {
            <a [routerLink]="item.link" [queryParams]="item.step ? { focus: item.step } : item.query">
              <span>
                @if (item.marker) {
                  <strong class="numbers">{{ keptTogether(item.marker) }}</strong>
                }
                {{ item.body }}
              </span>
              @if (item.step; as step) {
                <span class="button small" [class.quiet]="item !== firstAsked()">{{ steps()[step] }}</span>
              } @else {
                <span aria-hidden="true">›</span>
              }
            </a>
          }
        </section>
      } @empty {
        @if (league().isCalm()) {
          <p class="calm"><span aria-hidden="true">✓</span> {{ texts.attentionEmptyTitle }}</p>
        } @else {
          <p class="small soft" role="status">
            {{ league().whyMessagesNotLoaded() ?? words().page.loadingTitle }}
          </p>
        }
      }
    }
  `,
  styles: `
    /* Leaves room for the first open task on the screen of a phone. */
    @media (width < 600px) {
      :host {
        gap: var(--space-2);
        padding-block: var(--space-3);
      }
    }

    .head {
      display: flex;
      align-items: center;
      gap: var(--space-3);
    }

    .card-title {
      flex: 1;
    }

    .mark {
      display: grid;
      place-items: center;
      width: 28px;
      height: 28px;
      border-radius: 50%;
      background: var(--warn);
      color: #fff;
      font-weight: var(--weight-title);
    }

    section {
      display: grid;
      padding: var(--space-2) var(--space-3) 0;
      border-radius: var(--corner-control);
      background: var(--wash);
    }

    .danger {
      --tone: var(--bad);
      --wash: var(--bad-wash);
    }

    .warning {
      --tone: var(--warn);
      --wash: var(--warn-wash);
    }

    .info {
      --tone: var(--primary-deep);
      --wash: var(--primary-wash);
    }

    h3 {
      display: flex;
      align-items: center;
      gap: var(--space-2);
      color: var(--tone);
      font-size: var(--text-small);
      font-weight: var(--weight-card);
    }

    .dot {
      width: 8px;
      height: 8px;
      border-radius: 50%;
      background: var(--tone);
    }

    .count {
      margin-left: auto;
    }

    a {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-3);
      min-height: 44px;
      padding: var(--space-1) 0 var(--space-2);
      color: var(--ink);
      text-decoration: none;
    }

    a + a {
      border-top: 1px solid color-mix(in srgb, var(--tone) 18%, transparent);
    }

    a > span:first-child {
      font-size: var(--text-small);
      line-height: 1.35;
    }

    /* Beside the text, to save height. On a phone, the label has two lines. */
    .button {
      flex: none;
      align-self: start;
      max-width: 8em;
      padding: 0 var(--space-2);
      min-height: 44px;
    }

    @container (width < 15em) {
      a:has(.button) {
        flex-wrap: wrap;
        padding-bottom: var(--space-3);
      }

      .button {
        flex: 1 0 auto;
        max-width: 100%;
      }
    }

    strong {
      display: block;
      font-weight: var(--weight-card);
    }

    .calm {
      padding: var(--space-3);
      border-radius: var(--corner-control);
      background: var(--good-wash);
      color: var(--good);
      font-weight: var(--weight-strong);
    }
  `,
})
export class AttentionCardComponent {
  readonly league = input.required<LeagueMatchesTopic>();
  readonly words = input.required<HomeWords>();
  readonly coming = input(false);

  protected readonly keptTogether = keptTogether;
  protected readonly steps = computed(() => nextStepTexts[this.words().language]);
  /** The first task that has a next step. Only the button of this task is filled. */
  protected readonly firstAsked = computed(() =>
    this.league()
      .attentionItems()
      .find(({ step }) => step),
  );
}
