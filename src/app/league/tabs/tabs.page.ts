/*
 * Shows the tab bar at the bottom, above which the active child page appears.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonTabs } from '@ionic/angular/ion-tabs';
import { IonTabBar } from '@ionic/angular/ion-tab-bar';
import { IonTabButton } from '@ionic/angular/ion-tab-button';
import { IonLabel } from '@ionic/angular/ion-label';

/**
 * The links are absolute, so they work only while the tab routes are mounted under /app. Each tab
 * name equals the child path at the end of its link; a renamed route needs both changed here.
 */
@Component({
  selector: 'app-tabs',
  imports: [IonTabs, IonTabBar, IonTabButton, IonLabel],
  template: `
    <ion-tabs>
      <ion-tab-bar slot="bottom">
        <ion-tab-button tab="home" href="/app/home"><ion-label>Home</ion-label></ion-tab-button>
        <ion-tab-button tab="league" href="/app/league"><ion-label>Liga</ion-label></ion-tab-button>
        <ion-tab-button tab="chats" href="/app/chats"><ion-label>Chats</ion-label></ion-tab-button>
        <ion-tab-button tab="profile" href="/app/profile"><ion-label>Perfil</ion-label></ion-tab-button>
      </ion-tab-bar>
    </ion-tabs>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TabsPage {}
