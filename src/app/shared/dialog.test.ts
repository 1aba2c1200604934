import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { DialogComponent } from './dialog.component';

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

it('offers a way out of each dialog that is locked for long', async () => {
  const fixture = TestBed.createComponent(QuestionComponent);
  document.body.append(document.createElement('ion-app'));
  await fixture.whenStable();
  const buttons = () =>
    [...document.querySelectorAll('dialog button:enabled')].map((button) => button.textContent.trim());
  expect(buttons()).toEqual(['Cancelar']);
  fixture.componentInstance.isDeleting.set(true);
  await fixture.whenStable();
  expect(buttons()).toEqual([]);
  await vi.waitFor(() => expect(buttons()).toEqual(['×']), 5000);
});
