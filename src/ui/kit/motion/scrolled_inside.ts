/** What scrolls and is not at its top wants the finger for itself. */
export function isScrolledInside(target: Element, outside: Element) {
  for (let element: Element | null = target; element && element !== outside; element = element.parentElement)
    if (element.scrollTop > 0) return true;
  return false;
}
