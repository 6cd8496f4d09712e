/** True if the target is inside a scrolled element, which should then get the drag gesture. */
export function isScrolledInside(target: Element, outside: Element) {
  for (let element: Element | null = target; element && element !== outside; element = element.parentElement)
    if (element.scrollTop > 0) return true;
  return false;
}
