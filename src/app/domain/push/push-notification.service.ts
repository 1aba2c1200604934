import { inject, Injectable, signal } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';

import { pushOpeningTopic } from './push-opening.topic';
import { mapPermissionStatus, pushRegistrationTopic } from './push-registration.topic';

/** Registers the device for push notifications, and opens tapped ones. Does nothing in a browser. */
@Injectable({ providedIn: 'root' })
export class PushNotificationService {
  private readonly url = signal(inject(Router).url);

  private readonly opening = pushOpeningTopic(this.url);
  readonly openNotificationTarget = this.opening.openNotificationTarget;
  readonly openTrainingNotificationTarget = this.opening.openTrainingNotificationTarget;

  private readonly registration = pushRegistrationTopic(this.url, this.opening.tapped);
  readonly nativePushAvailable = this.registration.nativePushAvailable;
  readonly permissionStatus = this.registration.permissionStatus;
  readonly initialize = this.registration.initialize;
  readonly refreshPermissionStatus = this.registration.refreshPermissionStatus;
  readonly requestPermissionAndEnable = this.registration.requestPermissionAndEnable;
  readonly disablePush = this.registration.disablePush;
  readonly prepareForSignOut = this.registration.prepareForSignOut;
  readonly enqueueRegistrationTask = this.registration.enqueueRegistrationTask;
  readonly syncNativeRegistration = this.registration.syncNativeRegistration;
  readonly persistRegistrationToken = this.registration.persistRegistrationToken;
  readonly removeActiveRegistration = this.registration.removeActiveRegistration;
  readonly mapPermissionStatus = mapPermissionStatus;

  constructor() {
    inject(Router).events.subscribe((event) => {
      if (event instanceof NavigationEnd) this.url.set(event.urlAfterRedirects);
    });
  }
}
