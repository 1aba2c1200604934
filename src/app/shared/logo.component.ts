import { Component, input, linkedSignal, output } from '@angular/core';

/** The logo of a club or league, or else its initials. `--logo-size` sets its size. */
@Component({
  selector: 'app-logo',
  // The initials are drawn by CSS, so that they don't become part of a button's label.
  host: {
    '[class.picture]': 'shownUrl()',
    '[attr.data-initials]': 'initials()',
    '[class.league-coloured]': 'colour()',
    '[style.--app-league-primary]': 'colour()',
  },
  template: `
    @if (shownUrl(); as address) {
      <img [src]="address" [alt]="alt()" decoding="async" (error)="giveUp()" />
    }
  `,
  styles: `
    :host {
      display: inline-grid;
      place-items: center;
      flex: none;
      box-sizing: border-box;
      width: var(--logo-size, 36px);
      height: var(--logo-size, 36px);
      overflow: hidden;
      border-radius: 28%;
      background: var(--logo-background, linear-gradient(160deg, var(--primary-fill), var(--primary-end)));
      color: var(--logo-color, var(--on-primary));
      font-size: calc(var(--logo-size, 36px) * 0.32);
      font-weight: var(--weight-title);
      line-height: 1;
      letter-spacing: 0.01em;
    }

    :host(:not(.picture))::before {
      content: attr(data-initials);
      content: attr(data-initials) / '';
    }

    :host(.picture) {
      background: var(--surface);
    }

    img {
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
  `,
})
export class LogoComponent {
  readonly initials = input.required<string>();
  readonly url = input<string | null>();
  /** The colour of the logo's own league, if another one is selected. */
  readonly colour = input<string>();
  /** The alternative text of the logo. Empty beside the name, where the logo is only decoration. */
  readonly alt = input('');
  readonly failed = output();

  protected readonly shownUrl = linkedSignal(() => this.url() || undefined);

  protected giveUp(): void {
    this.shownUrl.set(undefined);
    this.failed.emit();
  }
}
