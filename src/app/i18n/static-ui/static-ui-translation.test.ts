import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';

import type { AppLanguage } from '../../core/language/app-language';
import { AppLanguageService } from '../../core/language/app-language.service';
import { PhrasePipe } from './phrase.pipe';
import { staticUiPhrases } from './phrases';
import { StaticUiTranslationDirective } from './static-ui-translation.directive';
import { translateShownText, translateStaticUiText } from './translate';
import { fetchTranslations } from './translations';

it('has an English and a Spanish form of every phrase', () => {
  const lacking = [...staticUiPhrases].filter(([text, forms]) =>
    [text, forms['en-GB'], forms['es-ES']].some((form) => !form || form !== form.trim()),
  );
  expect(lacking).toEqual([]);
});

it.each([
  // A phrase takes precedence over a matching pattern.
  ['Abrir jogos', 'Open matches', 'Abrir partidos'],
  ['Abrir Clube Marlume', 'Open Clube Marlume', 'Abrir Clube Marlume'],
  ['Repor Época 2', 'Reset Época 2', 'Restablecer Época 2'],
  ['2 selecionados', '2 selected', '2 seleccionados'],
  ['Publicar 1 vídeo?', 'Publish 1 video?', '¿Publicar 1 vídeo?'],
  ['3 de 5 passos concluídos', '3 of 5 steps complete', '3 de 5 pasos completados'],
  ['4/8 jogadores', '4/8 players', '4/8 jugadores'],
  ['A carregar...', 'Loading...', 'Cargando...'],
  ['Falta confirmar os plantéis', 'The rosters are still to be confirmed', 'Falta confirmar las plantillas'],
  ['3 jogo(s) por finalizar.', '3 match(es) still to be finished.', '3 partido(s) por finalizar.'],
  [
    'Liga apagada: 1 época(s), 2 divisão(ões), 8 jogador(es) da liga, 6 jogo(s), 3 canal(is) e 9 mensagem(ns) removidos. 0 chave(s) locais limpas.',
    'League deleted, with 1 season(s), 2 division(s), 8 player(s), 6 match(es), 3 channel(s) and 9 message(s). 0 local key(s) cleared.',
    'Liga eliminada, con 1 temporada(s), 2 división(es), 8 jugador(es), 6 partido(s), 3 canal(es) y 9 mensaje(s). 0 clave(s) locales borradas.',
  ],
  ['A carregar…', undefined, undefined],
  ['Campo II', undefined, undefined],
  ['Repor', undefined, undefined],
  ['criar liga', undefined, undefined],
])('translates "%s"', (text, enGB, esES) => {
  expect(translateStaticUiText(text, 'en-GB')).toBe(enGB);
  expect(translateStaticUiText(text, 'es-ES')).toBe(esES);
  expect(translateStaticUiText(text, 'pt-PT')).toBe(enGB && text);
});

it.each([
  ['Repor Época 2 · Liga Azul', 'Reset Season 2 · Liga Azul', 'Restablecer Temporada 2 · Liga Azul'],
  ['Divisão 2 · Jornada 13 · Campo 4', 'Division 2 · Round 13 · Court 4', 'División 2 · Jornada 13 · Pista 4'],
  ['Ouro · Prata', 'Ouro · Prata', 'Ouro · Prata'],
])('shows "%s" in the language of the page', (text, enGB, esES) => {
  expect(translateShownText(text, 'en-GB')).toBe(enGB);
  expect(translateShownText(text, 'es-ES')).toBe(esES);
  expect(translateShownText(text, 'pt-PT')).toBe(text);
});

@Component({
  imports: [PhrasePipe, StaticUiTranslationDirective],
  template: `
    <div appStaticUiTranslation>
      <button title=" Fechar assistente ">Guardar</button>
      <p [title]="name()">{{ name() }}</p>
      <i>{{ (saving() ? 'A guardar...' : 'Continuar') | phrase }}</i>
      @if (more()) {
        <section aria-label="Editar clube">
          Apagar <b [attr.aria-label]="name()">{{ name() }}</b>
        </section>
      }
    </div>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class SampleComponent {
  readonly name = signal('Domingo');
  readonly saving = signal(false);
  readonly more = signal(false);
}

it('translates the texts of templates, and keeps bound names', async () => {
  const language = signal<AppLanguage>('en-GB');
  TestBed.configureTestingModule({ providers: [{ provide: AppLanguageService, useValue: { language } }] });
  await fetchTranslations();
  const { componentInstance: sample, nativeElement: page } = TestBed.createComponent(SampleComponent);
  const shown = (): readonly unknown[] =>
    [...(page as HTMLElement).querySelectorAll<HTMLElement>('button, p, i, section, b')].map((element) =>
      [element.title || element.ariaLabel, element.textContent?.replace(/\s+/g, ' ').trim()].filter(Boolean).join(': '),
    );
  const english = ['Close wizard: Save', 'Domingo: Domingo', 'Continue'];
  await vi.waitFor(() => expect(shown()).toEqual(english));

  sample.more.set(true);
  sample.saving.set(true);
  await vi.waitFor(() =>
    expect(shown()).toEqual([...english.slice(0, 2), 'Saving...', 'Edit club: Delete Domingo', 'Domingo: Domingo']),
  );

  language.set('es-ES');
  sample.name.set('Guardar');
  await vi.waitFor(() =>
    expect(shown()).toEqual([
      'Cerrar asistente: Guardar',
      'Guardar: Guardar',
      'Guardando...',
      'Editar club: Eliminar Guardar',
      'Guardar: Guardar',
    ]),
  );

  language.set('pt-PT');
  sample.name.set('Season 2');
  await vi.waitFor(() =>
    expect(shown()).toEqual([
      'Fechar assistente: Guardar',
      'Época 2: Época 2',
      'A guardar...',
      'Editar clube: Apagar Época 2',
      'Época 2: Época 2',
    ]),
  );

  language.set('en-GB');
  await vi.waitFor(() => expect(shown().slice(0, 2)).toEqual(['Close wizard: Save', 'Season 2: Season 2']));
});
