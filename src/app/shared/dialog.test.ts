import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { pause } from '../core/tools/time';
import { DialogComponent } from './dialog.component';
import { isAsking } from './layers/open-question';

@Component({
  imports: [DialogComponent],
  template: `
    <app-dialog heading="Apagar?" [open]="true" [locked]="isDeleting()">
      <ng-template><button>Cancelar</button></ng-template>
    </app-dialog>
  `,
})
class QuestionComponent {
  readonly isDeleting = signal(false);
}

it('explains why a dialog is locked for long, unless it waits for an answer of its user', async () => {
  const fixture = TestBed.createComponent(QuestionComponent);
  document.body.append(document.createElement('ion-app'));
  await fixture.whenStable();
  const dialog = document.querySelector('dialog')!;
  isAsking.set(true);
  fixture.componentInstance.isDeleting.set(true);
  await pause(3500);
  expect(dialog.textContent).not.toContain('The connection is slow.');
  isAsking.set(false);
  await vi.waitFor(() => expect(dialog.textContent).toContain('The connection is slow.'), 5000);
  expect(dialog.querySelector('button:enabled')).toBeNull();
});
