import { Component, computed, input, signal } from '@angular/core';

import { EarlierInputComponent } from '../../../shared/earlier-input.component';
import { MenuComponent } from '../../../shared/layers/menu.component';
import { TranslatedDialogComponent } from '../../../shared/translated-dialog.component';
import { ValueDirective } from '../../../shared/value.directive';
import { CorrectLineComponent } from '../../shared/correct-line.component';
import { growingList, ListEndComponent } from '../../shared/growing-list';
import { lineFilter, LineFilterComponent } from '../../shared/line-filter.component';
import { listFormat } from '../../shared/list-format.texts';
import { ListReadingComponent } from '../../pasted-list/list-reading.component';
import { PersonMeantComponent } from '../../shared/person-meant.component';
import { makeRoomForList } from '../../shared/room-for-list';
import type { PlayersHost } from '../players-host';
import { bulkImportTexts } from './bulk-import.texts';
import type { BulkImportTopic } from './bulk-import.topic';

@Component({
  selector: 'app-bulk-import-dialog',
  imports: [
    EarlierInputComponent,
    TranslatedDialogComponent,
    CorrectLineComponent,
    LineFilterComponent,
    ListEndComponent,
    ListReadingComponent,
    MenuComponent,
    PersonMeantComponent,
    ValueDirective,
  ],
  templateUrl: './bulk-import-dialog.component.html',
  styleUrl: './bulk-import-dialog.component.css',
})
export class BulkImportDialogComponent {
  readonly host = input.required<PlayersHost>();
  readonly import = input.required<BulkImportTopic>();

  protected readonly makeRoomForList = makeRoomForList;
  /** Whether the menu with the places is open. */
  protected readonly isPlacing = signal(false);
  protected readonly labels = computed(() => this.host().labels());
  protected readonly texts = computed(() => bulkImportTexts[this.host().language()]);
  protected readonly format = computed(() => listFormat[this.host().language()]);
  protected readonly invalidCount = computed(() => this.import().items().length - this.import().validItems().length);

  protected readonly filter = lineFilter(
    computed(() => this.import().items()),
    ({ warnings }) => warnings.length > 0,
    () => this.import().raw(),
  );
  protected readonly list = growingList(this.filter.shown, () => [this.import().raw(), this.filter.chosen()].join());
  protected readonly lines = computed(() =>
    this.list.shown().map((item) => ({
      ...item,
      summary: [
        item.nickname || this.texts().noNickname,
        this.labels().getPlayerEmailLine(item.email, item.meant.person?.hasAccount === true),
        // The import doesn't place people who are already in the club.
        ...(item.meant.person ? [] : [this.labels().getPlayerLeagueStatusLabel(item.leagueStatus), item.divisionName]),
      ].join(' · '),
    })),
  );
}
