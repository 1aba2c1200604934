import { Component, input, output } from '@angular/core';

import type { FrameTexts } from './frame.texts';
import type { NavigationEntry } from './navigation.rules';

/** The menu of the sections that the user can open. */
@Component({
  selector: 'app-admin-navigation',
  template: `
    <h2 class="eyebrow">{{ label() }}</h2>
    <ul>
      @for (entry of entries(); track entry.key) {
        <li>
          <button
            type="button"
            [class.active]="entry.active"
            [attr.aria-current]="entry.active ? 'page' : null"
            [disabled]="entry.comingSoon"
            (click)="chosen.emit(entry.key)"
          >
            <span class="words">
              <span class="heading">
                <strong>{{ entry.title }}</strong>
                @if (entry.comingSoon) {
                  <span class="pill plain">{{ texts().comingSoon }}</span>
                }
              </span>
              <span class="body">{{ entry.body }}</span>
            </span>
            @if (entry.count > 0) {
              <span class="count numbers" [title]="texts().attention(entry.count)">{{ entry.count }}</span>
            }
          </button>
        </li>
      }
    </ul>
    @if (nothingOpen()) {
      <p class="note small soft">{{ texts().noSections }}</p>
    }
  `,
  styleUrl: './navigation.component.css',
})
export class NavigationComponent {
  readonly label = input.required<string>();
  readonly entries = input.required<readonly NavigationEntry[]>();
  readonly texts = input.required<FrameTexts>();
  readonly nothingOpen = input(false);
  readonly chosen = output<string>();
}
