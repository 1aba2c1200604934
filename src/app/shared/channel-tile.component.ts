import { Component, input, linkedSignal } from '@angular/core';

import type { ChannelTile } from './channel-tile.rules';

/** The picture of a chat channel, or else letters on a colour. `<app-channel-tile [tile]="channelTile(channel)" />` */
@Component({
  selector: 'app-channel-tile',
  host: { '[class]': 'tile().colour', '[class.has-image]': 'url()', '[style.--size.px]': 'size()' },
  template: `
    @if (url(); as address) {
      <img
        [src]="address"
        [alt]="alt()"
        [attr.loading]="eager() ? null : 'lazy'"
        decoding="async"
        (error)="url.set('')"
      />
    } @else {
      <span aria-hidden="true">{{ tile().letters }}</span>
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
      border-radius: 25%;
      background: #e6ebf4;
      color: var(--ink);
      font-size: calc(var(--size) * 0.34);
      font-weight: var(--weight-card);
      line-height: 1;
    }

    :host(.global) {
      background: var(--ink);
      color: #fff;
    }

    :host(.division) {
      background: var(--primary-wash);
      color: var(--primary-deep);
    }

    :host(.match),
    :host(.amber) {
      background: var(--warn-wash);
      color: var(--warn);
    }

    :host(.emerald) {
      background: var(--good-wash);
      color: var(--good);
    }

    :host(.blue) {
      background: #dbe8ff;
      color: #1c4fc4;
    }

    :host(.violet) {
      background: #ede6fd;
      color: #5f27c6;
    }

    img {
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
  `,
})
export class ChannelTileComponent {
  readonly tile = input.required<ChannelTile>();
  readonly size = input(48);
  /** The alternative text of the picture. Empty beside the title, where the tile is only decoration. */
  readonly alt = input('');
  /** Loads the picture at once, if it is visible from the start. */
  readonly eager = input(false);

  protected readonly url = linkedSignal(() => this.tile().url);
}
