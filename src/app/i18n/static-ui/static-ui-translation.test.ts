/*
 * Checks the phrase table as data first, then the lookups that use it, and finally the directive
 * and the pipe on a rendered component. The lookup tests compare exact strings in each language,
 * so a reworded phrase needs its expectation changed too. Tests that need forms other than
 * Portuguese await `fetchTranslations` first. The last test is one sequence: each step starts from
 * the texts, name and language that the previous step left.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';

import type { AppLanguage } from '../../core/language/app-language';
import { AppLanguageService } from '../../core/language/app-language.service';
import { PhrasePipe } from './phrase.pipe';
import { staticUiPhrases } from './phrases';
import { StaticUiTranslationDirective } from './static-ui-translation.directive';
import type { Phrase } from './phrase-values';
import { translateStaticUiText } from './translate';
import { fetchTranslations, shownIn, textIn } from './translations';

it('has an English and a Spanish form of every phrase', () => {
  // The Portuguese text is checked along with its forms. It has to be trimmed because the
  // directive trims a text before looking it up, so a padded key would not match.
  const lacking = [...staticUiPhrases].filter(([text, forms]) =>
    [text, ...forms].some((form) => !form || form !== form.trim()),
  );
  expect(lacking).toEqual([]);
});

it.each([
  ['A carregar...', 'Loading...', 'Cargando...'],
  ['Falta confirmar os plantéis', 'The rosters are still to be confirmed', 'Falta confirmar las plantillas'],
  ['A carregar…', undefined, undefined],
  ['Campo II', undefined, undefined],
  ['Repor', undefined, undefined],
  ['criar liga', undefined, undefined],
])('translates "%s"', (text, enGB, esES) => {
  expect(translateStaticUiText(text, 'en-GB')).toBe(enGB);
  expect(translateStaticUiText(text, 'es-ES')).toBe(esES);
  // A known phrase comes back as itself in Portuguese. For an unknown one, `enGB` is undefined, so
  // `enGB && text` expects undefined here as well.
  expect(translateStaticUiText(text, 'pt-PT')).toBe(enGB && text);
});

it('translates generated names in any text', async () => {
  await fetchTranslations();
  expect(textIn('en-GB', 'Divisão 2 · Jornada 13 · Campo 4')).toBe('Division 2 · Round 13 · Court 4');
  expect(textIn('en-GB', 'Ouro · Prata')).toBe('Ouro · Prata');
});

// A number picks the form: 1 turns `vídeo(s)` into `vídeo`, and 2 turns `turma(s) pronta(s)` into
// `turmas prontas`. A text value stays as it is unless it is a numbered name such as `Época 2`,
// and a value that reads `{0}` is not filled in again.
it.each<[Phrase, string, string, string]>([
  [['Abrir {0}', 'Jogos'], 'Abrir Jogos', 'Open Jogos', 'Abrir Jogos'],
  [
    ['Repor {0} · {1}', 'Época 2', '{0}'],
    'Repor Época 2 · {0}',
    'Reset Season 2 · {0}',
    'Restablecer Temporada 2 · {0}',
  ],
  [['Publicar {0} vídeo(s)?', 1], 'Publicar 1 vídeo?', 'Publish 1 video?', '¿Publicar 1 vídeo?'],
  [
    ['{0} turma(s) pronta(s) a criar', 2],
    '2 turmas prontas a criar',
    '2 classes ready to create',
    '2 clases listas para crear',
  ],
])('shows %j in the language of the page', async (phrase, ...shown) => {
  expect(shownIn('pt-PT', phrase)).toBe(shown[0]);
  await fetchTranslations();
  expect((['pt-PT', 'en-GB', 'es-ES'] as const).map((language) => shownIn(language, phrase))).toEqual(shown);
});

it('has a place for each value in all languages', () => {
  // Repeats and order don't matter, as a translation may move its values: `{1} · {0} · {1}` gives
  // `{0},{1}`. Without places, `match` returns null and the result is empty.
  const placesIn = (text: string) => [...new Set(text.match(/\{\d\}/g))].sort().join();
  const others = [...staticUiPhrases].filter(([text, forms]) =>
    forms.some((form) => placesIn(form) !== placesIn(text)),
  );
  expect(others).toEqual([]);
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
  // Joins the title, or else the aria-label, to the text with collapsed spaces, as in `Close
  // wizard: Save`. An element without a label gives its text alone.
  const shown = (): readonly unknown[] =>
    [...(page as HTMLElement).querySelectorAll<HTMLElement>('button, p, i, section, b')].map((element) =>
      [element.title || element.ariaLabel, element.textContent?.replace(/\s+/g, ' ').trim()].filter(Boolean).join(': '),
    );
  const english = ['Close wizard: Save', 'Domingo: Domingo', 'Continue'];
  // Rendering, the effect and the mutation records run asynchronously, so each step polls until
  // the page has settled.
  await vi.waitFor(() => expect(shown()).toEqual(english));

  sample.more.set(true);
  sample.saving.set(true);
  await vi.waitFor(() =>
    expect(shown()).toEqual([...english.slice(0, 2), 'Saving...', 'Edit club: Delete Domingo', 'Domingo: Domingo']),
  );

  // Both change at once: the directive takes the pending records before it walks the tree, so the
  // new name is already known as bound.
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
  // A bound text that is a numbered name is translated even into Portuguese, so `Season 2` becomes
  // `Época 2`.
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

  // Each translation starts from the remembered original, not from the text on screen, so fixed
  // texts can change language repeatedly.
  language.set('en-GB');
  await vi.waitFor(() => expect(shown().slice(0, 2)).toEqual(['Close wizard: Save', 'Season 2: Season 2']));
});
