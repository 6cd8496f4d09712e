/*
 * Shows a long text as a column of blocks that take the focus in turn. The first block asks for
 * the focus, and each change of focus scrolls the page until the block starts 30 percent of the
 * way down, which keeps some earlier text in view. On a page 1080 pixels high that is 324 pixels
 * from the top.
 */
import { TvFocusList, useListFocus } from '../focus/tv_focus_list.tsx';
import { TvFocusable } from '../focus/tv_focusable.tsx';
import { splitParagraphs } from './split_paragraphs.ts';
import { revealInPage, TvDetailPageFrame, TvPageHeader } from './tv_detail_frame.tsx';
import styles from './tv_text_reader.module.css';

/** A page for a synopsis or a biography. A remote cannot scroll text, so each block of it takes the focus. */
export function TvTextReader({ heading, title, text }: { heading: string; title: string; text: string }) {
  // Its `items` have to match `chunks` in order, since the reported index picks the element to
  // scroll to.
  const list = useListFocus();
  // An empty text gives no blocks, which leaves the page without anything to focus.
  const chunks = splitParagraphs(text);
  return (
    <TvDetailPageFrame>
      <TvPageHeader className={styles.header}>
        <small>{heading}</small>
        <h1>{title}</h1>
      </TvPageHeader>
      <div data-scrolls-itself>
        <TvFocusList
          axis="vertical"
          focus={list}
          className={styles.text}
          onFocusChange={(index) => revealInPage(list.items[index]!, 0.3)}
        >
          {chunks.map((chunk, index) => (
            <TvFocusable key={index} autofocus={index === 0}>
              {(focused) => (
                <p dir="auto" data-focused={focused || undefined}>
                  {chunk}
                </p>
              )}
            </TvFocusable>
          ))}
        </TvFocusList>
      </div>
    </TvDetailPageFrame>
  );
}
