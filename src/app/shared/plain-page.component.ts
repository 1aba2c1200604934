import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';

import type { AppLanguage } from '../core/language/app-language';
import { AppLanguageService } from '../core/language/app-language.service';

const ptPT = {
  headings: {
    admin: 'Admin',
    broadcasts: 'Transmissões',
    chats: 'Chats',
    clubs: 'Clubes',
    platform: 'Plataforma',
    support: 'Suporte',
    training: 'Treinos',
  },
  title: 'Ainda não está pronto',
  body: 'Estamos a preparar esta página.',
};
const enGB: typeof ptPT = {
  headings: {
    admin: 'Admin',
    broadcasts: 'Broadcasts',
    chats: 'Chats',
    clubs: 'Clubs',
    platform: 'Platform',
    support: 'Support',
    training: 'Training',
  },
  title: 'Not ready yet',
  body: 'We are working on this page.',
};
const esES: typeof ptPT = {
  headings: {
    admin: 'Admin',
    broadcasts: 'Retransmisiones',
    chats: 'Chats',
    clubs: 'Clubes',
    platform: 'Plataforma',
    support: 'Soporte',
    training: 'Entrenamientos',
  },
  title: 'Todavía no está listo',
  body: 'Estamos preparando esta página.',
};
const texts: Readonly<Record<AppLanguage, typeof ptPT>> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };

/** A page that has its place and its title, and says that there is nothing else yet. */
@Component({
  selector: 'app-plain-page',
  imports: [IonContent, IonHeader, IonTitle, IonToolbar],
  host: { class: 'ion-page' },
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-title role="heading" aria-level="1">{{ words().headings[page()] }}</ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <div class="page">
        <section class="card state">
          <img src="assets/brand/tovalo-login-logo.png" alt="" width="64" height="64" />
          <h2 class="card-title">{{ words().title }}</h2>
          <p>{{ words().body }}</p>
        </section>
      </div>
    </ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PlainPageComponent {
  readonly page = input.required<keyof typeof ptPT.headings>();

  private readonly languages = inject(AppLanguageService);
  protected readonly words = computed(() => this.languages.resolve(texts));
}
