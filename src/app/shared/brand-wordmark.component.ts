import { booleanAttribute, Component, input } from '@angular/core';

/** The product's name as a logo. `--app-brand-font-size` sets its size. */
@Component({
  selector: 'app-brand-wordmark',
  template: `
    <div class="app-brand" role="img" aria-label="Tovalo">
      <div class="app-brand__wordmark" aria-hidden="true"><span class="app-brand__tovalo">Tovalo</span></div>
      @if (showLoadingBalls()) {
        <div class="app-brand__loading" aria-hidden="true"><i></i><i></i><i></i></div>
      }
    </div>
  `,
  styles: `
    :host {
      display: inline-block;
    }

    .app-brand {
      display: grid;
      justify-items: center;
      gap: 0.5rem;
    }

    .app-brand__wordmark {
      font-size: var(--app-brand-font-size, clamp(2rem, 8vw, 4.6rem));
      font-weight: var(--weight-title);
      line-height: 1.1;
      letter-spacing: -0.065em;
      white-space: nowrap;
    }

    .app-brand__tovalo {
      /* Without this padding, the tight letter spacing cuts off the outer letters. */
      padding-inline: 0.04em 0.105em;
      background: linear-gradient(#4f95ff 12%, #1c49b4 88%) text;
      color: transparent;
      filter: drop-shadow(0 0.03em 0.04em rgb(28 73 180 / 18%)) drop-shadow(0 0.14em 0.2em rgb(56 128 255 / 22%));
    }

    .app-brand__loading {
      display: flex;
      gap: 0.45rem;
    }

    i {
      position: relative;
      width: 0.8rem;
      height: 0.8rem;
      overflow: hidden;
      border-radius: 50%;
      background: var(--ball);
      animation: rise 1.2s ease-in-out infinite;
    }

    i::after {
      content: '';
      position: absolute;
      inset: -15% 45% -15% -55%;
      border: 0.09rem solid #fff;
      border-radius: 50%;
    }

    i:nth-child(2) {
      animation-delay: 0.15s;
    }

    i:nth-child(3) {
      animation-delay: 0.3s;
    }

    @keyframes rise {
      0%,
      60%,
      100% {
        filter: brightness(0.94);
        transform: none;
      }

      30% {
        filter: brightness(1.08);
        transform: translateY(-0.32rem);
      }
    }

    @media (prefers-reduced-motion: reduce) {
      i {
        animation: none;
      }
    }
  `,
})
export class BrandWordmarkComponent {
  readonly showLoadingBalls = input(false, { transform: booleanAttribute });
}
