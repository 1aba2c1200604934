import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';

import type { AppLanguage } from '../../core/language/app-language';
import { AppLanguageService } from '../../core/language/app-language.service';
import { staticUiPhrases } from './phrases';
import { StaticUiTranslationDirective } from './static-ui-translation.directive';
import { translateShownText, translateStaticUiText } from './translate';
import { fetchTranslations } from './translations';

it('has both forms of every phrase', () => {
  const lacking = [...staticUiPhrases].filter(([text, forms]) =>
    [text, forms['en-GB'], forms['es-ES']].some((form) => !form || form !== form.trim()),
  );
  expect(lacking).toEqual([]);
});

it.each([
  // A phrase comes before a pattern that fits it, too.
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
  ['Divisão 2 · Jornada 13 · Campo 4', 'Division 2 · Round 13 · Campo 4', 'División 2 · Jornada 13 · Campo 4'],
  ['Ouro · Prata', undefined, undefined],
])('shows "%s" in the language of the page', (text, enGB, esES) => {
  expect(translateShownText(text, 'en-GB')).toBe(enGB);
  expect(translateShownText(text, 'es-ES')).toBe(esES);
  expect(translateShownText(text, 'pt-PT')).toBe(enGB && text);
});

@Component({
  imports: [StaticUiTranslationDirective],
  template: `
    <div appStaticUiTranslation>
      <button title=" Fechar wizard ">{{ label() }}</button>
      @if (more()) {
        <p aria-label="Editar clube">Guardar <b>Ana</b></p>
      }
    </div>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class SampleComponent {
  readonly label = signal(' Guardar ');
  readonly more = signal(false);
}

it('follows the language and what the page changes, and restores the Portuguese', async () => {
  const language = signal<AppLanguage>('en-GB');
  TestBed.configureTestingModule({ providers: [{ provide: AppLanguageService, useValue: { language } }] });
  await fetchTranslations();
  const fixture = TestBed.createComponent(SampleComponent);
  const page: HTMLElement = fixture.nativeElement;
  const button = () => page.querySelector('button');
  await fixture.whenStable();
  expect(button()?.textContent).toBe(' Save ');
  expect(button()?.title).toBe('Close wizard');

  fixture.componentInstance.label.set('Fechar');
  fixture.componentInstance.more.set(true);
  await vi.waitFor(() => expect(button()?.textContent).toBe('Close'));
  const added = () => page.querySelector('p');
  expect([added()?.textContent, added()?.ariaLabel]).toEqual(['Save Ana', 'Edit club']);

  language.set('pt-PT');
  await vi.waitFor(() => expect(button()?.textContent).toBe('Fechar'));
  expect([button()?.title, added()?.textContent, added()?.ariaLabel]).toEqual([
    'Fechar wizard',
    'Guardar Ana',
    'Editar clube',
  ]);

  fixture.componentInstance.label.set('Campo dos Reis');
  language.set('es-ES');
  await vi.waitFor(() => expect(button()?.title).toBe('Cerrar asistente'));
  expect(button()?.textContent).toBe('Campo dos Reis');
});
