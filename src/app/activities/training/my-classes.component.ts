import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

import type { ClassesTopic } from './classes.topic';
import type { JoiningTopic } from './joining.topic';

@Component({
  selector: 'app-my-classes',
  templateUrl: './my-classes.component.html',
  styleUrl: './my-classes.component.css',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MyClassesComponent {
  readonly classes = input.required<ClassesTopic>();
  readonly joining = input.required<JoiningTopic>();
  readonly availableWanted = output();
}
