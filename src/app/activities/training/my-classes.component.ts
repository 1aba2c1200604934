import { Component, input, output } from '@angular/core';

import { LoadFailedComponent } from '../../shared/load-failed.component';
import type { ClassesTopic } from './classes.topic';
import type { JoiningTopic } from './joining.topic';

@Component({
  selector: 'app-my-classes',
  imports: [LoadFailedComponent],
  templateUrl: './my-classes.component.html',
  styleUrl: './my-classes.component.css',
})
export class MyClassesComponent {
  readonly classes = input.required<ClassesTopic>();
  readonly joining = input.required<JoiningTopic>();
  readonly availableWanted = output();
}
