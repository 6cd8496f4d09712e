/*
 * Lays out the television agenda as section links on the left of the flow, a scrolling list, and a
 * preview of one row. Two pieces of state tie them together: the key of the last focused row and
 * the key of the current section. Focusing a row sets both, while choosing a section link sets
 * only the section and scrolls the list to it. The shown row and section are derived from these
 * keys on each render.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TvKeyHintBar } from '#kit/focus/tv_key_hints.tsx';
import { useAnimationsDisabled } from '#kit/motion/reduced_motion.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { AgendaBucketKey } from '../data/agenda_days.ts';
import { isLiveEntry } from '../data/agenda_sections.ts';
import { AgendaItemPane } from './agenda_item_pane.tsx';
import type { AgendaLayoutProps } from './agenda_model.ts';
import { AgendaFilterBar, AgendaSuggestions, FollowedCrestsButton } from './agenda_parts.tsx';
import { AgendaSectionList, useFilteredSections } from './agenda_section_list.tsx';
import styles from './agenda_tv_layout.module.css';

/** The agenda tab on a television: sections, their rows, and a preview of the focused row. */
export function AgendaTvLayout(layout: AgendaLayoutProps) {
  const { content, actions } = layout;
  const { t } = useTranslation();
  const { sections, filterBar } = useFilteredSections(content);
  // Both keys may outlive what they point to, for instance when a filter removes the row. They are
  // therefore looked up again on each render and never used directly.
  const [focusedSection, setFocusedSection] = useState<AgendaBucketKey>();
  const [focusedKey, setFocusedKey] = useState<string>();
  const list = useRef<HTMLDivElement>(null);
  const behavior = useAnimationsDisabled() ? 'instant' : 'smooth';
  const items = sections.flatMap((section) => section.items);
  // Falls back to the first row when nothing has had focus yet or the focused row has gone.
  // Without any rows this is undefined, and the preview pane is left out.
  const preview = items.find(({ key }) => key === focusedKey) ?? items[0];
  const current = sections.find(({ key }) => key === focusedSection) ?? sections[0];
  // The focused row is left as it is, so the preview keeps showing it until another row takes
  // focus.
  const showSection = (key: AgendaBucketKey) => {
    setFocusedSection(key);
    const section = list.current?.querySelector<HTMLElement>(`[data-section="${key}"]`);
    // `offsetTop` counts from the nearest positioned ancestor, so it fits as a scroll position
    // only while the list is that ancestor in the stylesheet. A section that is not in the list
    // scrolls to the top.
    list.current?.scrollTo({ top: section?.offsetTop ?? 0, behavior });
  };
  // The data attributes below use `|| undefined` because React would write `false` out as text,
  // and a selector that tests for the attribute alone would still match.
  return (
    <div className={styles.page}>
      <header className={styles.header}>
        <div>
          <h1>{t('discovery.agenda.title')}</h1>
          <p>{t('discovery.agenda.tvSubtitle')}</p>
        </div>
        <AgendaFilterBar {...filterBar} />
      </header>
      <nav className={styles.navigator}>
        {sections.map((section) => (
          <PressableSurface
            key={section.key}
            onTap={() => showSection(section.key)}
            cornerRadius={12}
            shape="button"
            showRing={false}
          >
            {(focused) => (
              <span
                className={styles.link}
                data-current={section === current || undefined}
                data-focused={focused || undefined}
              >
                {t(`discovery.agenda.bucket.${section.key}`)}
                {section.items.some(isLiveEntry) && <i />}
                <small>{section.items.length}</small>
              </span>
            )}
          </PressableSurface>
        ))}
        <hr />
        <PressableSurface onTap={actions.openFollowPicker} cornerRadius={12} shape="button" showRing={false}>
          {(focused) => (
            <span className={styles.link} data-focused={focused || undefined}>
              <AppIcon glyph="add" size="1.2em" style={{ flex: 'none' }} />
              {t('discovery.agenda.followSomethingElse')}
            </span>
          )}
        </PressableSurface>
        <FollowedCrestsButton follows={content.follows} onTap={actions.openFollowPicker} large />
      </nav>
      <div ref={list} className={styles.list}>
        <AgendaSectionList
          {...layout}
          sections={sections}
          tvLayout
          onRowFocus={(item, section) => {
            // Keeps the highlighted section link in step when the keys move from one section's
            // rows into the next.
            setFocusedKey(item.key);
            setFocusedSection(section);
          }}
        />
        <AgendaSuggestions {...layout} />
      </div>
      {preview && (
        <aside className={styles.preview}>
          <AgendaItemPane item={preview} actions={actions} tv />
        </aside>
      )}
      <footer className={styles.hints}>
        <TvKeyHintBar hints={[{ keyLabel: 'OK', actionText: t('discovery.agenda.tvHintWatch') }]} />
      </footer>
    </div>
  );
}
