import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { camera, lockClosedOutline, mailOutline } from 'ionicons/icons';

import { appVersion } from '../../config/app-version';
import { leagueInitials } from '../core/names/initials';
import { FeedbackLinesComponent } from '../shared/feedback-lines.component';
import { PersonComponent } from '../shared/person.component';
import { AvailabilityEditorComponent } from './availability/availability-editor.component';
import { availabilityPaintingTopic } from './availability/availability-painting.topic';
import { availabilityTopic } from './availability/availability.topic';
import { leagueAccountsTopic } from './league-accounts.topic';
import { PreferencesCardComponent } from './preferences-card.component';
import { preferencesTopic } from './preferences.topic';
import { ProfileEditorComponent } from './profile-editor.component';
import { profileEditorTopic } from './profile-editor.topic';
import { profileFeedbackTopic } from './profile-feedback.topic';
import { profileSceneTopic } from './profile-scene.topic';
import { shortAccountId } from './profile.rules';
import { SecurityEditorComponent } from './security-editor.component';
import { securityEditorTopic } from './security-editor.topic';
import { signOutTopic } from './sign-out.topic';

@Component({
  selector: 'app-profile',
  imports: [
    AvailabilityEditorComponent,
    FeedbackLinesComponent,
    IonContent,
    IonHeader,
    IonIcon,
    IonTitle,
    IonToolbar,
    PersonComponent,
    PreferencesCardComponent,
    ProfileEditorComponent,
    SecurityEditorComponent,
  ],
  templateUrl: './profile.page.html',
  styleUrl: './profile.page.css',
})
export class ProfilePage {
  protected readonly scene = profileSceneTopic();
  protected readonly feedback = profileFeedbackTopic(this.scene);
  protected readonly editor = profileEditorTopic(this.scene, this.feedback);
  protected readonly security = securityEditorTopic(this.scene);
  protected readonly leagues = leagueAccountsTopic(this.scene);
  protected readonly preferences = preferencesTopic(this.scene, this.feedback);
  protected readonly availability = availabilityTopic(this.scene);
  protected readonly painting = availabilityPaintingTopic(this.availability, this.scene.texts);
  protected readonly leaving = signOutTopic(this.scene);

  protected readonly appVersionLabel = `${appVersion.version} · Build ${appVersion.build}`;
  protected readonly shortAccountId = shortAccountId;
  protected readonly leagueInitials = leagueInitials;
  protected readonly icons = { camera, lock: lockClosedOutline, mail: mailOutline };
}
