import { Component, computed, inject, input, output, signal } from '@angular/core';

import { lastAnswers } from '../../core/data/last-answers';
import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { showsLastVisit } from '../../core/start/last-visit';
import { AdminAuditSectionComponent } from '../audit/admin-audit-section.component';
import { AdminBroadcastsSectionComponent } from '../broadcasts/admin-broadcasts-section.component';
import { AdminChatSectionComponent } from '../chat/admin-chat-section.component';
import { AdminMatchesSectionComponent } from '../matches/admin-matches-section.component';
import { AdminOverviewSectionComponent } from '../overview/admin-overview-section.component';
import { AdminPlayersSectionComponent } from '../players/admin-players-section.component';
import { AdminRolesSectionComponent } from '../roles/admin-roles-section.component';
import { AdminSetupSectionComponent } from '../setup/admin-setup-section.component';
import { AdminStructureSectionComponent } from '../structure/admin-structure-section.component';
import { AdminTrainingSectionComponent } from '../training/admin-training-section.component';
import { AdminVisualSectionComponent } from '../visual/admin-visual-section.component';
import type { AdminDashboardContext, WaitingWanted } from '../shared/admin-dashboard-context';
import type { ShownSection } from './navigation.rules';
import { isCodeLoaded } from './section-code';
import { SectionLoadingComponent } from './section-loading.component';

/** The open section. Its code is loaded when it first opens. */
@Component({
  selector: 'app-section-host',
  imports: [
    AdminAuditSectionComponent,
    AdminBroadcastsSectionComponent,
    AdminChatSectionComponent,
    AdminMatchesSectionComponent,
    AdminOverviewSectionComponent,
    AdminPlayersSectionComponent,
    AdminRolesSectionComponent,
    AdminSetupSectionComponent,
    AdminStructureSectionComponent,
    AdminTrainingSectionComponent,
    AdminVisualSectionComponent,
    SectionLoadingComponent,
  ],
  templateUrl: './section-host.component.html',
})
export class SectionHostComponent {
  readonly section = input.required<ShownSection>();
  readonly title = input.required<string>();
  readonly context = input.required<AdminDashboardContext>();
  readonly calendarInitializationRequested = input(false);
  readonly waitingWanted = input<WaitingWanted>();

  protected readonly selectedLeague = inject(LeagueContextService).selectedLeague;
  private readonly access = inject(GlobalAdminAccessService);
  /** True after the app's first paint. All sections except the overview wait for it, as they read from the backend. */
  private readonly mayAsk = signal(false);
  /** The cached data doesn't include the permissions of admins, so sections wait until these are loaded. */
  private readonly areRightsKnown = computed(
    () => !showsLastVisit() || this.access.role() === 'super_admin' || this.access.areSettingsKnown(),
  );
  protected readonly mayOpen = computed(
    () => this.section() === 'overview' || (this.mayAsk() && this.areRightsKnown()),
  );
  protected readonly shown = computed(() =>
    this.mayOpen() && isCodeLoaded(this.section()) ? this.section() : 'loading',
  );

  readonly sectionRequested = output<string>();
  readonly calendarRequested = output();
  readonly calendarHandled = output();

  constructor() {
    void lastAnswers.whenPainted().then(() => this.mayAsk.set(true));
  }
}
