import { Component, input, output, signal } from '@angular/core';

import { EarlierInputComponent } from '../../../shared/earlier-input.component';
import { FieldComponent } from '../../../shared/field.component';
import { LoadFailedComponent } from '../../../shared/load-failed.component';
import { PersonComponent } from '../../../shared/person.component';
import { ValueDirective } from '../../../shared/value.directive';
import type { ChannelsTexts } from '../channels/channels.texts';
import type { ChannelFormTopic } from './channel-form.topic';
import { ModeMenuComponent } from './mode-menu.component';
import { SwitchComponent } from '../../shared/switch.component';

/** The form for new and existing channels. Projected content appears at the top. */
@Component({
  selector: 'app-admin-chat-channel-form',
  imports: [
    EarlierInputComponent,
    FieldComponent,
    LoadFailedComponent,
    ModeMenuComponent,
    PersonComponent,
    SwitchComponent,
    ValueDirective,
  ],
  templateUrl: './channel-form.component.html',
  styleUrl: './channel-form.component.css',
})
export class AdminChatChannelFormComponent {
  readonly form = input.required<ChannelFormTopic>();
  readonly texts = input.required<ChannelsTexts>();
  readonly canSubmit = input.required<boolean>();
  readonly submitLabel = input.required<string>();
  /** Without this label, the form has no cancel button. */
  readonly cancelLabel = input<string>();
  readonly submitRequested = output();
  readonly cancelRequested = output();

  protected readonly openMenu = signal<'access' | 'write' | undefined>(undefined);

  protected toggleMenu(menu: 'access' | 'write'): void {
    this.openMenu.update((open) => (open === menu ? undefined : menu));
  }
}
