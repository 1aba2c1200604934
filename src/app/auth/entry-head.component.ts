import { Component, input } from '@angular/core';

import { BrandWordmarkComponent } from '../shared/brand-wordmark.component';

/** Header of the account and invitation pages: the brand, a heading, and projected content that explains it. */
@Component({
  selector: 'app-entry-head',
  imports: [BrandWordmarkComponent],
  template: `
    <p class="brand">
      <img src="assets/brand/tovalo-login-logo.png" alt="Tovalo" width="44" height="44" />
      <app-brand-wordmark />
    </p>
    @if (heading(); as title) {
      <div class="about">
        @if (mark(); as sign) {
          <span class="mark" aria-hidden="true" [class]="tone()">{{ sign }}</span>
        }
        <div class="words">
          @if (caption(); as above) {
            <p class="caption">{{ above }}</p>
          }
          <h1 class="title" [attr.id]="headingId()">{{ title }}</h1>
        </div>
      </div>
    }
    <ng-content />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--space-3);
    }

    .brand {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      --app-brand-font-size: 36px;
    }

    .about {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-2) var(--space-3);
      margin-top: var(--space-1);
    }

    .words {
      flex: 1 1 0;
      min-width: min-content;
    }

    .caption {
      color: var(--ink-soft);
      font-size: var(--text-tiny);
      font-weight: var(--weight-card);
      letter-spacing: 0.06em;
      text-transform: uppercase;
    }

    .mark {
      display: grid;
      place-items: center;
      flex: none;
      width: 52px;
      height: 52px;
      border-radius: var(--corner-control);
      background: var(--primary-wash);
      color: var(--primary-deep);
      font-size: 26px;
      font-weight: var(--weight-title);
    }

    .mark.good {
      background: var(--good-wash);
      color: var(--good);
    }

    .mark.bad {
      background: var(--bad-wash);
      color: var(--bad);
    }
  `,
})
export class EntryHeadComponent {
  /** If there is no heading, the product name is shown as one. */
  readonly heading = input<string>();
  readonly headingId = input<string>();
  readonly caption = input<string>();
  /** A symbol before the heading, such as "✓". */
  readonly mark = input<string>();
  readonly tone = input<'good' | 'bad' | ''>('');
}
