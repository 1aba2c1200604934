import { DestroyRef, Directive, effect, ElementRef, inject, untracked } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { translateNumberedParts } from '../../core/language/competition-label.rules';
import { firstScreenStands } from '../../core/tools/first-screen';
import { fetchTranslations, textIn } from './translations';

const translatedAttributes = ['aria-label', 'placeholder', 'title'] as const;
type Place = (typeof translatedAttributes)[number] | 'text';

/** The untranslated text or attribute of a node. */
interface Original {
  readonly text: string;
  /** The text was set by a binding, so it may be a name. */
  readonly isBound: boolean;
}

/**
 * Translates the fixed Portuguese texts of the templates below its element, with the phrase table.
 *
 * Bound texts stay as they are, since users may be called "Domingo" and channels "Final". Only numbered names that the
 * app generates, such as "Divisão 2", are translated. Use the pipe `phrase` for other bound texts.
 *
 * A dialog is moved out of the page, so it needs its own directive. `translate="no"` excludes an element.
 */
@Directive({ selector: '[appStaticUiTranslation]' })
export class StaticUiTranslationDirective {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly appLanguage = inject(AppLanguageService);
  private readonly originals = new WeakMap<Node, Map<Place, Original>>();
  private readonly observer = new MutationObserver((records) => this.translateChanges(records));

  constructor() {
    // Observe before the first node exists: a text that is added with its node is fixed, a later one is bound.
    this.observer.observe(this.host, {
      childList: true,
      subtree: true,
      characterData: true,
      attributes: true,
      attributeFilter: [...translatedAttributes],
    });
    const firstScreen = firstScreenStands();
    effect(() => {
      // In Portuguese, only generated names of leagues that were created in other languages change.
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

  /** Translates only changed nodes, so that typing stays fast beside a long list. */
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

  /** Discards the records of changes that this directive has made. Otherwise, they would look like bound texts. */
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
    return isBound ? translateNumberedParts(source, language) : textIn(language, source);
  }
}
