import {
  type CSSProperties,
  createContext,
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  use,
  useCallback,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import type { FocusNode } from './focus_node.ts';
import { TvFocusSectionChain, TvFocusSections } from './focus_sections.ts';
import { type Axis, consume, stepAlong } from './remote_keys.ts';

const ChainContext = createContext<TvFocusSectionChain | null>(null);

/** The lists inside belong to this chain: up and down lead from one to the next. */
export const TvFocusScope = ({ chain, children }: { chain: TvFocusSectionChain; children: ReactNode }) => (
  <ChainContext value={chain}>{children}</ChainContext>
);

/** A chain that lives as long as the page. */
export const useTvFocusSectionChain = () => useState(() => new TvFocusSectionChain())[0];
export const useTvFocusSections = (firstIndex = 0) => useState(() => new TvFocusSections(firstIndex))[0];

/** The items of a list that belongs to the chain around it, when there is one. */
export function useChainedSections({
  section,
  itemCount,
  sections: given,
  firstIndex = 0,
}: Pick<TvFocusListProps, 'section' | 'itemCount' | 'sections' | 'firstIndex'>) {
  const own = useTvFocusSections(firstIndex);
  const sections = given ?? own;
  const chain = use(ChainContext);
  useLayoutEffect(() => chain?.add({ section, itemCount, sections }), [chain, section, itemCount, sections]);
  return { sections, chain };
}

interface TvFocusListProps {
  /** Its place in the chain. */
  section: number;
  itemCount: number;
  /** The whole content; the item at `index` gets `focusNode={nodeAt(index)}`. */
  children: (nodeAt: (index: number) => FocusNode) => ReactNode;
  axis?: Axis;
  /** For pages that read or set which item is the current one. */
  sections?: TvFocusSections | undefined;
  firstIndex?: number;
  /** Stands for the list as a whole: asked for the focus, it gives it to the item that had it last. */
  sectionNode?: FocusNode | undefined;
  onFocusChange?: ((index: number) => void) | undefined;
  /** A virtual list brings an item into the document that is to have the focus but is not drawn yet. */
  onShowItem?: ((index: number) => void) | undefined;
  className?: string | undefined;
  style?: CSSProperties | undefined;
}

/** A row or column walked by the remote. It remembers where the viewer was. */
export function TvFocusList({
  section,
  itemCount,
  children,
  axis = 'horizontal',
  sections: given,
  firstIndex = 0,
  sectionNode,
  onFocusChange,
  onShowItem,
  className,
  style,
}: TvFocusListProps) {
  const { sections, chain } = useChainedSections({ section, itemCount, sections: given, firstIndex });
  const root = useRef<HTMLDivElement>(null);
  const attach = useCallback(
    (element: HTMLDivElement | null) => {
      root.current = element;
      return sectionNode?.attach(element);
    },
    [sectionNode],
  );

  useLayoutEffect(() => {
    sections.view = { element: root.current!, showItem: onShowItem };
  }, [sections, onShowItem]);
  useLayoutEffect(() => sections.keepFocus(itemCount), [sections, itemCount]);

  const handleKey = (event: KeyboardEvent<HTMLElement>) => {
    if (event.target !== root.current && !sections.anySectionFocused) return;
    const step = stepAlong(axis, event);
    const next = sections.currentIndex + step;
    if (step && next >= 0 && next < itemCount) sections.focusItem(next);
    else if (step && axis === 'horizontal') {
      // The end of a row is a wall, its start is the way out to what lies before it.
      if (step < 0) return;
    } else {
      const down = stepAlong('vertical', event);
      if (!down || !chain?.focusAdjacentSection(section, down)) return;
    }
    consume(event);
  };
  const handleFocus = ({ target, relatedTarget }: FocusEvent) => {
    if (target === root.current) return sections.passFocusOn(itemCount);
    const { element } = sections.sectionFocusNode(sections.currentIndex);
    const isNew = element?.contains(target) && !element.contains(relatedTarget);
    if (isNew) onFocusChange?.(sections.currentIndex);
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the items are what a viewer deals with
    <div
      ref={attach}
      className={className}
      style={{ outline: 'none', ...style }}
      tabIndex={-1}
      onKeyDown={handleKey}
      onFocus={handleFocus}
    >
      {children(sections.sectionFocusNode)}
    </div>
  );
}
