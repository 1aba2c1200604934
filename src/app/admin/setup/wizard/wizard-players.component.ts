import { Component, computed, inject, input } from '@angular/core';

import { AppLanguageService } from '../../../core/language/app-language.service';
import type { FixedText } from '../../../i18n/static-ui/phrases';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { CorrectLineComponent } from '../../shared/correct-line.component';
import { lineFilter, LineFilterComponent } from '../../shared/line-filter.component';
import { listFormat } from '../../shared/list-format.texts';
import { ListReadingComponent } from '../../pasted-list/list-reading.component';
import { PersonMeantComponent } from '../../shared/person-meant.component';
import { makeRoomForList } from '../../shared/room-for-list';
import { shownIn, textIn } from '../../../i18n/static-ui/translations';
import { ValueDirective } from '../../../shared/value.directive';
import { importHeader } from '../../pasted-list/pasted-list';
import type { SetupImportStatus, SetupImportWarning } from './import-players.rules';
import type { WizardTopic } from './wizard.topic';

const warningLabels: Readonly<Record<SetupImportWarning, FixedText>> = {
  missing_name: 'nome em falta',
  invalid_division: 'divisão inválida',
  duplicate_identity: 'duplicado',
  odd_name: 'confirma o nome',
  invalid_email: 'email inválido',
  unused_cells: 'não conta: {0}',
  shared_email: 'mesmo email que outra pessoa',
  unknown_status: 'estado “{0}” desconhecido',
  several_people: 'diz quem é',
  maybe_known: 'talvez já esteja no clube',
  disabled: 'desativado no clube',
};
const statusLabels: Readonly<Record<SetupImportStatus, FixedText>> = {
  active: 'Na liga',
  substitute: 'Suplente',
  outside: 'Fora da liga',
};

@Component({
  selector: 'app-wizard-players',
  imports: [
    CorrectLineComponent,
    LineFilterComponent,
    ListReadingComponent,
    PhrasePipe,
    PersonMeantComponent,
    ValueDirective,
  ],
  template: `
    @let steps = wizard();
    <textarea
      #field
      class="input"
      rows="10"
      aria-label="Importar jogadores"
      spellcheck="false"
      [placeholder]="header | phrase"
      [appValue]="steps.fields().playersImportText"
      (appValueChange)="steps.onSetupPlayersImportTextChange($event)"
      (paste)="makeRoomForList($event, steps.hasFirstList())"
    ></textarea>
    <p class="soft small">{{ format() }}</p>
    <app-list-reading
      [text]="steps.fields().playersImportText"
      [hasSeveral]="true"
      (answered)="steps.onSetupPlayersImportTextChange($event)"
    />
    <app-line-filter [filter]="filter" />
    @if (hasSharedEmail()) {
      <p class="notice warn small">
        Um email convida uma só pessoa, a primeira que o tem. As outras jogam sem conta até terem um email próprio.
      </p>
    }
    <ol class="players">
      @for (row of rows(); track row.line) {
        <li [class.invalid]="!row.valid">
          <strong>{{ row.name || ('Sem nome' | phrase) }}</strong>
          @if (row.meant.isOpen || row.meant.isRepeated || row.meant.among.length > 0) {
            <app-person-meant
              [name]="row.name"
              [meant]="row.meant"
              (chosen)="steps.choosePerson(row.meant.key, $event)"
            />
          } @else {
            <span class="soft small contact">{{ row.contact ?? ('Sem conta' | phrase) }}</span>
          }
          <span class="soft">{{ row.place }}</span>
          <span class="small" [class.soft]="!row.warned" [class.warned]="row.warned">
            {{ row.note }}
            @if (row.warned || !row.valid) {
              <app-correct-line [field]="field" [lineNumber]="row.textLine" [isNameless]="row.isNameless" />
            }
          </span>
        </li>
      }
    </ol>
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-3);
    }

    textarea {
      font-size: 16px;
      overflow-wrap: anywhere;
    }

    .players li {
      display: grid;
      grid-template-columns: 1.1fr 1.6fr 1.1fr 0.9fr;
      align-items: baseline;
      gap: 0 var(--space-3);
      padding: var(--space-2) 0;
      border-top: 1px solid var(--line);
      content-visibility: auto;
      contain-intrinsic-height: auto 40px;
    }

    .contact {
      min-width: 0;
      overflow-wrap: anywhere;
    }

    .invalid strong {
      color: var(--bad);
    }

    .warned {
      color: var(--warn);
    }

    @media (width <= 900px) {
      .players li {
        grid-template-columns: minmax(0, 1fr);
      }
    }
  `,
})
export class WizardPlayersComponent {
  readonly wizard = input.required<WizardTopic>();
  protected readonly header = importHeader;
  protected readonly makeRoomForList = makeRoomForList;
  private readonly language = inject(AppLanguageService).language;
  protected readonly format = computed(() => listFormat[this.language()]);
  protected readonly hasSharedEmail = computed(() =>
    this.wizard()
      .importPreview()
      .some(({ warningCodes }) => warningCodes.includes('shared_email')),
  );
  protected readonly filter = lineFilter(
    computed(() => this.wizard().importPreview()),
    ({ valid, warningCodes }) => valid && warningCodes.length > 0,
    () => this.wizard().fields().playersImportText,
  );
  protected readonly rows = computed(() =>
    this.filter.shown().map((line) => {
      const phrase = (text: FixedText, ...values: unknown[]) => shownIn(this.language(), text, ...values);
      const warnings = line.warningCodes
        .map((code) => phrase(warningLabels[code], code === 'unused_cells' ? line.unused : line.unknownStatus))
        .join(', ');
      return {
        line: line.lineNumber,
        textLine: line.textLine,
        valid: line.valid,
        isNameless: !line.valid && !!line.email,
        meant: line.meant,
        warned: warnings !== '',
        name: line.displayName,
        contact: line.nickname ?? line.email,
        place: [...new Set([statusLabels[line.status], line.divisionLabel])]
          .map((text) => textIn(this.language(), text))
          .join(' · '),
        note: phrase(warnings ? 'Linha {0} · aviso: {1}' : 'Linha {0}', line.lineNumber, warnings),
      };
    }),
  );
}
