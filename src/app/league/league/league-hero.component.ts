/*
 * Draws the banner of a league: a fixed picture with the logo, a small line and the name on top.
 * It has no state and no outputs; four strings go straight into the template. Picture and text
 * share one grid cell, and the text, being positioned, is painted above the picture.
 */
import { Component, input } from '@angular/core';

import { LogoComponent } from '../../shared/logo.component';

/**
 * `contain: size` keeps the picture from stretching the banner, so the text and the minimum height
 * decide how tall it is. On narrow screens the gradient reaches 62% at 100px, about where the text
 * starts after its 98px padding, which keeps white letters readable. The pseudo-elements act as
 * side spacers: with a frame of 1000px and a page side of 16px, a 1200px banner gets 100 + 16 =
 * 116px on each side.
 */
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

    /* The players stand in its upper part, above the name. */
    img {
      width: 100%;
      height: min(100%, 45vw);
      min-height: 0;
      object-fit: cover;
      object-position: 50% 20%;
      contain: size;
    }

    .text {
      --logo-size: 52px;
      --logo-background: var(--surface);
      --logo-color: var(--primary-deep);
      position: relative;
      display: flex;
      align-items: flex-end;
      padding: 98px 0 var(--space-4);
      background: linear-gradient(
        180deg,
        rgb(11 27 51 / 0%) 60px,
        rgb(11 27 51 / 62%) 100px,
        rgb(11 27 51 / 82%) 168px
      );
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
        min-height: 140px;
        background: #12294f;
      }

      img {
        justify-self: end;
        width: min(760px, 62%);
        height: 100%;
        margin-right: max(0px, (100% - var(--frame-width)) / 2);
        mask-image: linear-gradient(90deg, transparent, #000 30% 85%, transparent);
      }

      .text {
        padding-top: var(--space-4);
        background: none;
      }

      .text > div {
        max-width: min(460px, 45%);
      }
    }
  `,
})
export class LeagueHeroComponent {
  readonly eyebrow = input.required<string>();
  /**
   * Used as the heading and as the alternative text of the picture.
   */
  readonly name = input.required<string>();
  readonly initials = input.required<string>();
  /**
   * Required like the others, so a parent has to pass a string even for a league without a logo.
   */
  readonly logoUrl = input.required<string>();
}
