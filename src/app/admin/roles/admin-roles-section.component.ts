import { Component, computed, inject, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { lockClosedOutline } from 'ionicons/icons';

import { appLanguages, type AppLanguage } from '../../core/language/app-language';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { exactLanguage } from '../../i18n/page-language';
import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { AdminSectionTabsComponent } from '../../shared/admin-section-tabs.component';
import { AdminsTabComponent } from './admins-tab.component';
import { leagueAdminsTopic } from './league-admins.topic';
import { PermissionsTabComponent } from './permissions-tab.component';
import { permissionsTopic } from './permissions.topic';
import { PromotionDialogComponent } from './promotion-dialog.component';
import { rolesTexts } from './roles.texts';

/** The admins of the club's leagues and their permissions. Only the owner can change them. */
@Component({
  selector: 'app-admin-roles-section',
  imports: [
    PhrasePipe,
    AdminSectionTabsComponent,
    AdminsTabComponent,
    IonIcon,
    PermissionsTabComponent,
    PromotionDialogComponent,
  ],
  template: `
    @let words = texts();
    <section class="card">
      <header class="card-head">
        <div>
          <p class="eyebrow">
            <span>Acesso administrativo</span>
          </p>
          <h2 class="card-title">{{ currentTab() === 'admins' ? words.adminsTab : words.permissionsTab }}</h2>
          <p class="soft explains">{{ currentTab() === 'admins' ? words.adminsBody : words.permissionsBody }}</p>
        </div>
        <span class="pill plain"><ion-icon [icon]="lockIcon" aria-hidden="true" />{{ words.lock }}</span>
      </header>
      <app-admin-section-tabs
        [ariaLabel]="'Roles e permissões' | phrase"
        [tabs]="tabItems()"
        [selectedTab]="currentTab()"
        (selectedTabChange)="selectRolesAccessTabFromTabs($event)"
      />
      @if (currentTab() === 'admins') {
        <app-admins-tab [admins]="admins" [texts]="words" />
      } @else {
        <app-permissions-tab [permissions]="permissions" [texts]="words" />
      }
    </section>
    <app-promotion-dialog [admins]="admins" [texts]="words" />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
    }

    .card-head {
      flex-wrap: wrap;
      align-items: flex-start;
    }

    .card-head > div {
      flex: 1 1 240px;
    }
  `,
})
export class AdminRolesSectionComponent {
  protected readonly lockIcon = lockClosedOutline;
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly selectedLeague = inject(LeagueContextService).selectedLeague;
  /** The user's language if the app supports it, else the league's. */
  private readonly language = computed(
    (): AppLanguage =>
      appLanguages.find((language) => language === this.currentUser()?.language) ??
      exactLanguage(this.selectedLeague()?.defaultLanguage),
  );
  protected readonly texts = computed(() => rolesTexts[this.language()]);

  protected readonly permissions = permissionsTopic(this.texts);
  protected readonly admins = leagueAdminsTopic(this.texts);

  private readonly openTab = signal<'admins' | 'permissions'>('admins');
  readonly currentTab = this.openTab.asReadonly();
  protected readonly tabItems = computed(() => [
    { id: 'admins', label: this.texts().adminsTab },
    { id: 'permissions', label: this.texts().permissionsTab },
  ]);

  selectRolesAccessTabFromTabs(id: string): void {
    if (id !== 'admins' && id !== 'permissions') return;
    this.openTab.set(id);
    if (id === 'permissions') this.admins.closeLeagueAdminPromotionModal();
  }
}
