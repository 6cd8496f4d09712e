/** What a route's style draws around a page or dialog. */
const FRAME = '[role="dialog"], [role="region"]';

const headingIn = (frame: Element) =>
  frame.querySelector('h1') ?? frame.querySelector('h2, h3, section[aria-label]');

/**
 * Names the frame of a page or dialog after its first heading, so that a screen reader can tell what has opened, and
 * calls `onNamed` with it. Some headings arrive late. Returns a function that stops waiting.
 */
export function nameFrame(root: Element, onNamed: (frame: HTMLElement) => void) {
  const frame = root.querySelector<HTMLElement>(FRAME);
  if (!frame) return undefined;
  const name = () => {
    const heading = headingIn(frame);
    const text = (heading?.ariaLabel ?? heading?.textContent)?.trim();
    if (!text) return false;
    frame.setAttribute('aria-label', text);
    onNamed(frame);
    return true;
  };
  if (name()) return undefined;
  const changes = new MutationObserver(() => name() && changes.disconnect());
  changes.observe(frame, { childList: true, characterData: true, subtree: true });
  return () => changes.disconnect();
}
