import { Component, computed, input } from '@angular/core';

import { getLinkifiedTextSegments } from './link-segments.rules';

@Component({
  selector: 'app-linked-text',
  template: `
    @for (segment of segments(); track segment.id) {
      @if (segment.url; as address) {
        <a [href]="address" target="_blank" rel="noopener noreferrer" (click)="$event.stopPropagation()">{{
          segment.text
        }}</a>
      } @else {
        <ng-container>{{ segment.text }}</ng-container>
      }
    }
  `,
  styles: `
    :host {
      white-space: pre-wrap;
      overflow-wrap: anywhere;
    }

    a {
      color: inherit;
      font-weight: var(--weight-strong);
      text-decoration: underline;
      text-underline-offset: 2px;
    }
  `,
  preserveWhitespaces: false,
})
export class LinkedTextComponent {
  readonly text = input.required<string>();

  protected readonly segments = computed(() => getLinkifiedTextSegments(this.text()));
}
