import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';

import { LeagueTopbarComponent } from '../../shared/league-topbar.component';

@Component({
  selector: 'app-league',
  imports: [IonContent, LeagueTopbarComponent],
  template: `<app-league-topbar /><ion-content />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LeaguePage {}
