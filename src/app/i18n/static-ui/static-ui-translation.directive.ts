import { afterNextRender, DestroyRef, Directive, effect, ElementRef, inject, untracked } from '@angular/core';

import { appLanguages } from '../../core/language/app-language';
import { AppLanguageService } from '../../core/language/app-language.service';
import { firstScreenStands } from '../../core/tools/first-screen';
import { fetchTranslations, shownIn } from './translations';

const translatedAttributes = ['aria-label', 'placeholder', 'title'] as const;

/**
 * Shows the Portuguese texts below it in the app's language, in place. What it knows stands in the phrase table.
 * It reaches only what lies inside its element: a dialog is moved out of the page and needs one of its own.
 * What people or their computers must read letter by letter, such as an identifier, is marked `translate="no"`.
 */
@Directive({ selector: '[appStaticUiTranslation]' })
export class StaticUiTranslationDirective {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly appLanguage = inject(AppLanguageService);
  private readonly originalText = new WeakMap<Node, string>();
  private readonly originalAttributes = new WeakMap<Element, Map<string, string>>();
  private viewReady = false;

  constructor() {
    // Only what has changed is looked at again: a long list costs nothing while somebody types beside it.
    const observer = new MutationObserver((records) => records.forEach((record) => this.translateChange(record)));
    const firstScreen = firstScreenStands();
    effect(() => {
      // In Portuguese only the numbered names of leagues that were made in other languages change.
      if (this.appLanguage.language() === 'pt-PT' && !firstScreen()) return;
      const translate = () => this.viewReady && this.translateTree(this.host);
      fetchTranslations().then(translate, () => undefined);
    });
    afterNextRender(() => {
      this.viewReady = true;
      this.translateTree(this.host);
      observer.observe(this.host, {
        childList: true,
        subtree: true,
        characterData: true,
        attributes: true,
        attributeFilter: [...translatedAttributes],
      });
    });
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }

  private translateChange({ type, target, addedNodes, attributeName }: MutationRecord): void {
    if (type === 'characterData') this.translateTextNode(target);
    else if (type === 'attributes') this.translateAttribute(target as Element, attributeName ?? '');
    else for (const added of addedNodes) if (this.host.contains(added)) this.translateTree(added);
  }

  private translateTree(root: Node): void {
    const nodes = document.createTreeWalker(root, NodeFilter.SHOW_TEXT | NodeFilter.SHOW_ELEMENT);
    for (let node: Node | null = root; node; node = nodes.nextNode()) {
      if (node instanceof Element) for (const name of translatedAttributes) this.translateAttribute(node, name);
      else this.translateTextNode(node);
    }
  }

  private translateTextNode(node: Node): void {
    const value = node.nodeValue ?? '';
    const shown = value.trim();
    if (!shown || node.nodeType !== Node.TEXT_NODE || node.parentElement?.closest('[translate="no"]')) return;
    const source = this.sourceOf(shown, this.originalText.get(node));
    if (source === undefined) return;
    this.originalText.set(node, source);
    const start = value.indexOf(shown);
    const translated = value.slice(0, start) + this.resolveTranslation(source) + value.slice(start + shown.length);
    if (translated !== value) node.nodeValue = translated;
  }

  private translateAttribute(element: Element, name: string): void {
    const value = element.getAttribute(name);
    const shown = value?.trim();
    if (!shown) return;
    const remembered = this.originalAttributes.get(element) ?? new Map<string, string>();
    const source = this.sourceOf(shown, remembered.get(name));
    if (source === undefined) return;
    this.originalAttributes.set(element, remembered.set(name, source));
    const translated = this.resolveTranslation(source);
    if (translated !== value) element.setAttribute(name, translated);
  }

  /** The Portuguese text behind what is shown: the remembered one as long as it still shows, else a new one. */
  private sourceOf(shown: string, remembered: string | undefined): string | undefined {
    if (remembered !== undefined && this.isKnownVariant(remembered, shown)) return remembered;
    return shownIn('pt-PT', shown);
  }

  private isKnownVariant(source: string, text: string): boolean {
    return appLanguages.some((language) => shownIn(language, source) === text);
  }

  private resolveTranslation(source: string): string {
    return shownIn(untracked(this.appLanguage.language), source) ?? source;
  }
}
