import { Component, input } from '@angular/core';

import { textOn } from '../../core/selection/colour.rules';
import type { AppearanceTexts } from './appearance.texts';
import type { BrandingForm } from './branding.rules';

/** Previews the league in the selected colours. */
@Component({
  selector: 'app-branding-preview',
  host: { class: 'card' },
  template: `
    @let look = form();
    @let colors = look.colors;
    <div>
      <p class="eyebrow">{{ texts().previewEyebrow }}</p>
      <h2 class="card-title">{{ texts().previewTitle }}</h2>
      <p class="soft">{{ texts().previewBody }}</p>
    </div>
    <div class="strip" [style.background]="colors.primary" [style.color]="textOn(colors.primary)">
      @if (bannerUrl(); as url) {
        <img [src]="url" [alt]="look.leagueName" />
      } @else {
        <span class="letter" aria-hidden="true">{{ look.leagueName.slice(0, 1) }}</span>
      }
      <strong class="one-line">{{ look.leagueName }}</strong>
      <span class="small">{{ look.language }}</span>
    </div>
    <div>
      <span class="pill" [style.background]="colors.accent" [style.color]="textOn(colors.accent)">
        {{ texts().previewPendingLabel }}
      </span>
      <p>{{ texts().previewExampleTeamsLine1 }}</p>
      <p>{{ texts().previewExampleTeamsLine2 }}</p>
    </div>
    <div>
      <strong [style.color]="colors.secondary">{{ texts().previewStandingsLabel }}</strong>
      <p class="soft">{{ texts().previewStandingsBody }}</p>
    </div>
    <div class="examples" aria-hidden="true">
      <span class="button" [style.background]="colors.primary" [style.color]="textOn(colors.primary)">
        {{ texts().previewPrimaryActionLabel }}
      </span>
      <span class="button quiet" [style.color]="colors.secondary">{{ texts().previewSecondaryActionLabel }}</span>
    </div>
  `,
  styles: `
    .strip {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      padding: var(--space-3);
      border-radius: var(--corner-control);
    }

    .strip > strong {
      flex: 1;
    }

    img,
    .letter {
      flex: none;
      width: 44px;
      height: 44px;
      border-radius: var(--corner-small);
      object-fit: cover;
    }

    .letter {
      display: grid;
      place-items: center;
      border: 2px solid;
      box-sizing: border-box;
      font-weight: var(--weight-title);
    }

    .examples {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-2);
    }
  `,
})
export class BrandingPreviewComponent {
  readonly form = input.required<BrandingForm>();
  readonly bannerUrl = input<string>();
  readonly texts = input.required<AppearanceTexts>();

  protected readonly textOn = textOn;
}
