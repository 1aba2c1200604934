import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import type { AppLanguage } from '../core/language/app-language';
import { AppLanguageService } from '../core/language/app-language.service';
import { FeedbackLinesComponent } from './feedback-lines.component';

it('shows a read error in the language of the user', async () => {
  const language = signal<AppLanguage>('en-GB');
  TestBed.configureTestingModule({ providers: [{ provide: AppLanguageService, useValue: { language } }] });
  const lines = TestBed.createComponent(FeedbackLinesComponent);
  const page = lines.nativeElement as HTMLElement;
  const shown = () => page.textContent.trim();

  lines.componentRef.setInput('error', 'Não foi possível carregar as aulas.');
  await expect.poll(shown).toBe('The classes could not be loaded.');
  lines.componentRef.setInput('error', 'Falha ao carregar jogos: No connection to the server.');
  await expect.poll(shown).toBe('No connection to the server.');
  lines.componentRef.setInput('error', 'Words that nobody knows.');
  await expect.poll(shown).toBe('Words that nobody knows.');
  language.set('pt-PT');
  lines.componentRef.setInput('error', 'Não foi possível carregar as aulas.');
  await expect.poll(shown).toBe('Não foi possível carregar as aulas.');
});
