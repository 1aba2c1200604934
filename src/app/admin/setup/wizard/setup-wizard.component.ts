import { afterRenderEffect, Component, computed, ElementRef, inject, input, output, viewChild } from '@angular/core';

import { mostSettingItems } from '../../../core/data/leagues/league-structure.record';
import { AppLanguageService } from '../../../core/language/app-language.service';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import type { FixedText } from '../../../i18n/static-ui/phrases';
import { EarlierInputComponent } from '../../../shared/earlier-input.component';
import { FeedbackLinesComponent } from '../../../shared/feedback-lines.component';
import { FieldComponent } from '../../../shared/field.component';
import { focusOn } from '../../../shared/focus/place';
import { TranslatedDialogComponent } from '../../../shared/translated-dialog.component';
import { discardTexts } from '../../../shared/unsaved.texts';
import { ValueDirective } from '../../../shared/value.directive';
import { newLeagueRefusals, type SetupInfoKey } from '../setup.texts';
import { WizardPlayersComponent } from './wizard-players.component';
import { WizardReviewComponent } from './wizard-review.component';
import { WizardStructureComponent } from './wizard-structure.component';
import { wizardSteps, type SetupWizardStep, type WizardTopic } from './wizard.topic';

interface StepTexts {
  /** Without one, the number of the step. */
  readonly eyebrow?: FixedText;
  readonly title: FixedText;
  readonly body?: FixedText;
}

const stepTexts: Readonly<Record<SetupWizardStep, StepTexts>> = {
  welcome: {
    eyebrow: 'Setup inicial',
    title: 'Bem-vindo. Vamos preparar uma liga real.',
    body: 'Este assistente cria clube, liga, época ativa, divisões e jogadores importados.',
  },
  identity: { title: 'Clube e liga', body: 'Define a identidade base que vai aparecer na app.' },
  structure: {
    title: 'Estrutura e regras essenciais',
    body: 'Começamos com defaults sensatos; depois podes afinar em Estrutura & Regras.',
  },
  courts: {
    title: 'Campos disponíveis',
    body: 'Adiciona os campos que a liga pode usar para gerar a calendarização.',
  },
  players: {
    title: 'Importar jogadores',
    body: 'Cola um jogador por linha. Sem divisão fica fora da liga. Suplentes ficam como suplentes gerais.',
  },
  review: { title: 'Revisão', body: 'Confirma o essencial antes de gravar a liga.' },
  success: { eyebrow: 'Setup concluído', title: 'A liga foi preparada.' },
};

@Component({
  selector: 'app-setup-wizard',
  imports: [
    PhrasePipe,
    EarlierInputComponent,
    FeedbackLinesComponent,
    FieldComponent,
    TranslatedDialogComponent,
    WizardPlayersComponent,
    WizardReviewComponent,
    WizardStructureComponent,
    ValueDirective,
  ],
  templateUrl: './setup-wizard.component.html',
  styleUrl: './setup-wizard.component.css',
})
export class SetupWizardComponent {
  readonly wizard = input.required<WizardTopic>();
  readonly opensPlayers = input(true);
  readonly helpWanted = output<SetupInfoKey>();
  readonly playersWanted = output();

  protected readonly mostSettingItems = mostSettingItems;
  private readonly language = inject(AppLanguageService).language;
  protected readonly unanswered = computed(() => newLeagueRefusals[this.language()].unanswered);
  protected readonly discard = computed(() => discardTexts[this.language()]);
  private readonly top = viewChild<ElementRef<HTMLElement>>('top');
  protected readonly texts = computed(() => {
    const step = this.wizard().currentStep();
    return { eyebrow: ['Passo {0}', wizardSteps.indexOf(step) + 1] as const, ...stepTexts[step] };
  });
  protected readonly bubbles = computed(() => {
    const current = wizardSteps.indexOf(this.wizard().currentStep());
    return wizardSteps.slice(0, -1).map((step, index) => ({ step, done: index < current, active: index === current }));
  });

  constructor() {
    let shown: SetupWizardStep | undefined;
    afterRenderEffect(() => {
      const sheet = this.top()?.nativeElement.closest('.app-dialog-sheet');
      const step = sheet ? this.wizard().currentStep() : undefined;
      sheet?.scrollTo({ top: 0, behavior: 'smooth' });
      const heading = sheet?.querySelector('h2');
      if (heading && shown && shown !== step) focusOn(heading);
      shown = step;
    });
  }
}
