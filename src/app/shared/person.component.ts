import { Component, computed, input, linkedSignal, output } from '@angular/core';

import { withoutSubstituteMark } from '../core/names/match-player-name.rules';
import { faceBackground } from './player-gradient.rules';

/** The photo of a person, or else the initials. Hidden from screen readers, since the name is beside it. */
@Component({
  selector: 'app-person',
  host: { 'aria-hidden': 'true', '[style.--size.px]': 'size()', '[style.background]': 'background()' },
  template: `
    @if (photo(); as address) {
      <img [src]="address" alt="" loading="lazy" decoding="async" (error)="giveUp(address)" />
    } @else {
      {{ initials() }}
    }
  `,
  styles: `
    :host {
      display: inline-grid;
      place-items: center;
      flex: none;
      box-sizing: border-box;
      width: var(--size);
      height: var(--size);
      overflow: hidden;
      border-radius: 50%;
      color: #fff;
      font-size: calc(var(--size) * 0.36);
      font-weight: var(--weight-card);
      line-height: 1;
      letter-spacing: 0.01em;
    }

    img {
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
  `,
})
export class PersonComponent {
  readonly name = input.required<string>();
  /** The account, if known: it determines the colour, independent of the shown name. */
  readonly userId = input<string>();
  readonly initials = input.required<string>();
  readonly photoUrl = input<string | null>();
  readonly size = input(34);
  /** The URL of a photo that failed to load, so that the parent can try another one. */
  readonly photoFailed = output<string>();

  protected readonly photo = linkedSignal(() => this.photoUrl() || undefined);
  protected readonly background = computed(() => {
    const person = { userId: this.userId(), displayName: withoutSubstituteMark(this.name().trim()) };
    return this.photo() ? undefined : faceBackground(person);
  });

  protected giveUp(address: string): void {
    this.photo.set(undefined);
    this.photoFailed.emit(address);
  }
}
