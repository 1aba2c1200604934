/** Whether the user can see and tap the element. */
export function isElementVisible(element: Element): boolean {
  const { width, height } = element.getBoundingClientRect();
  const { visibility, display, pointerEvents } = getComputedStyle(element);
  return width > 0 && height > 0 && visibility !== 'hidden' && display !== 'none' && pointerEvents !== 'none';
}
