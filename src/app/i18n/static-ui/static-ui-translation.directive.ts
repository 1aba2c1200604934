import { DestroyRef, Directive, effect, ElementRef, inject, untracked } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { translateNumberedParts } from '../../core/language/competition-label.rules';
import { firstScreenStands } from '../../core/tools/first-screen';
import { fetchTranslations, shownIn } from './translations';

const translatedAttributes = ['aria-label', 'placeholder', 'title'] as const;
type Place = (typeof translatedAttributes)[number] | 'text';

/** What a template or a page has put in one place of a node. */
interface Original {
  readonly text: string;
  /** The page has set it: it may be a name. */
  readonly isBound: boolean;
}

/**
 * Shows the Portuguese texts that stand in the templates below it in the app's language, in place. What it knows stands
 * in the phrase table.
 *
 * What a template binds stays as it is, since people may be called "Domingo" and channels "Final": only the numbered
 * names that the app gives, such as "Divisão 2", change. A bound phrase goes through the pipe `phrase`.
 *
 * It reaches only what lies inside its element: a dialog is moved out of the page and needs one of its own.
 * What must be read letter by letter is marked `translate="no"`.
 */
@Directive({ selector: '[appStaticUiTranslation]' })
export class StaticUiTranslationDirective {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly appLanguage = inject(AppLanguageService);
  private readonly originals = new WeakMap<Node, Map<Place, Original>>();
  private readonly observer = new MutationObserver((records) => this.translateChanges(records));

  constructor() {
    // Before the first node is there: a text that comes with its node stands in a template, one set later is bound.
    this.observer.observe(this.host, {
      childList: true,
      subtree: true,
      characterData: true,
      attributes: true,
      attributeFilter: [...translatedAttributes],
    });
    const firstScreen = firstScreenStands();
    effect(() => {
      // In Portuguese only the numbered names of leagues that were made in other languages change.
      if (this.appLanguage.language() === 'pt-PT' && !firstScreen()) return;
      const translate = () => {
        this.translateChanges(this.observer.takeRecords());
        this.translateTree(this.host);
        this.forgetOwnChanges();
      };
      fetchTranslations().then(translate, () => undefined);
    });
    inject(DestroyRef).onDestroy(() => this.observer.disconnect());
  }

  /** Only what has changed is looked at again: a long list costs nothing while a person types beside it. */
  private translateChanges(records: readonly MutationRecord[]): void {
    for (const { type, target, attributeName } of records) {
      if (type === 'characterData') this.remember(target, 'text', target.nodeValue, true);
      else if (type === 'attributes') {
        const place = attributeName as Place;
        this.remember(target, place, (target as Element).getAttribute(place), true);
      }
    }
    const seen = new Set<Node>();
    for (const { type, target, addedNodes } of records) {
      if (type !== 'childList') this.translateNode(target);
      else for (const added of addedNodes) if (this.host.contains(added)) this.translateTree(added, seen);
    }
    this.forgetOwnChanges();
  }

  /** They would look like texts that the page has bound. */
  private forgetOwnChanges(): void {
    this.observer.takeRecords();
  }

  private translateTree(root: Node, seen = new Set<Node>()): void {
    if (seen.has(root)) return;
    const nodes = document.createTreeWalker(root, NodeFilter.SHOW_TEXT | NodeFilter.SHOW_ELEMENT);
    for (let node: Node | null = root; node; node = nodes.nextNode()) {
      seen.add(node);
      this.translateNode(node);
    }
  }

  private translateNode(node: Node): void {
    if (node instanceof Element) this.translateAttributes(node);
    else if (node.nodeType === Node.TEXT_NODE) this.translateTextNode(node);
  }

  private translateTextNode(node: Node): void {
    const value = node.nodeValue ?? '';
    if (!value.trim() || node.parentElement?.closest('[translate="no"]')) return;
    const { text, isBound } = this.originalOf(node, 'text', value);
    const shown = text.trim();
    const translated = text.replace(shown, () => this.resolveTranslation(shown, isBound));
    if (translated !== value) node.nodeValue = translated;
  }

  private translateAttributes(element: Element): void {
    for (const name of translatedAttributes) {
      const value = element.getAttribute(name);
      if (!value?.trim()) continue;
      const { text, isBound } = this.originalOf(element, name, value);
      const translated = this.resolveTranslation(text.trim(), isBound);
      if (translated !== value) element.setAttribute(name, translated);
    }
  }

  private originalOf(node: Node, place: Place, value: string): Original {
    return this.originals.get(node)?.get(place) ?? this.remember(node, place, value, false);
  }

  private remember(node: Node, place: Place, text: string | null, isBound: boolean): Original {
    const original = { text: text ?? '', isBound };
    const places = this.originals.get(node) ?? new Map<Place, Original>();
    this.originals.set(node, places.set(place, original));
    return original;
  }

  private resolveTranslation(source: string, isBound: boolean): string {
    const language = untracked(this.appLanguage.language);
    return isBound ? translateNumberedParts(source, language) : shownIn(language, source);
  }
}
