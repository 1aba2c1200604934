import { ChangeDetectionStrategy, Component, input } from '@angular/core';

import { LogoComponent } from '../../shared/logo.component';

@Component({
  selector: 'app-league-hero',
  imports: [LogoComponent],
  template: `
    <img src="/assets/league-competition-hero-v1.webp" [alt]="name()" fetchpriority="high" />
    <div class="text">
      <app-logo [initials]="initials()" [url]="logoUrl()" />
      <div>
        <p class="eyebrow">{{ eyebrow() }}</p>
        <h1 class="title">{{ name() }}</h1>
      </div>
    </div>
  `,
  styles: `
    :host {
      display: grid;
      min-height: 168px;
      background: #1e3f74;
      color: #fff;
    }

    :host > * {
      grid-area: 1 / 1;
    }

    img {
      width: 100%;
      height: 100%;
      min-height: 0;
      object-fit: cover;
      object-position: 50% 30%;
      contain: size;
    }

    .text {
      --logo-size: 52px;
      --logo-background: var(--surface);
      --logo-color: var(--primary-deep);
      position: relative;
      display: flex;
      align-items: flex-end;
      padding: var(--space-6) 0 var(--space-4);
      background: linear-gradient(180deg, rgb(11 27 51 / 20%), rgb(11 27 51 / 62%) 45%, rgb(11 27 51 / 82%));
    }

    /* Aligned with the cards below. */
    .text::before,
    .text::after {
      content: '';
      flex: 0 0 max(var(--page-side), calc((100% - var(--frame-width)) / 2 + var(--page-side)));
    }

    .text > div {
      flex: 1;
      min-width: 0;
      margin-left: var(--space-3);
    }

    .eyebrow {
      color: inherit;
    }

    h1 {
      display: -webkit-box;
      overflow: hidden;
      overflow-wrap: anywhere;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 3;
    }

    /* Places the name on the left, and the whole picture beside it. */
    @media (width >= 700px) {
      :host {
        min-height: 240px;
        background: #12294f;
      }

      img {
        justify-self: end;
        width: min(760px, 62%);
        margin-right: max(0px, (100% - var(--frame-width)) / 2);
        object-position: 50% 62%;
        mask-image: linear-gradient(90deg, transparent, #000 30% 85%, transparent);
      }

      .text {
        background: none;
      }

      .text > div {
        max-width: min(460px, 45%);
      }
    }

    @media (width >= 1000px) {
      :host {
        min-height: 280px;
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LeagueHeroComponent {
  readonly eyebrow = input.required<string>();
  readonly name = input.required<string>();
  readonly initials = input.required<string>();
  readonly logoUrl = input.required<string>();
}
