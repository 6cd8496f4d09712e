import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { scrollDown } from '#kit/focus/ensure_visible.ts';
import { FocusArea, type KeyHandler } from '#kit/focus/focus_area.tsx';
import { stepAlong } from '#kit/focus/remote_keys.ts';
import { TvFocusList, TvFocusScope, useListFocus } from '#kit/focus/tv_focus_list.tsx';
import { TvKeyHintBar } from '#kit/focus/tv_key_hints.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { AgendaLayoutProps } from '../agenda_model.ts';
import { isLiveEntry } from '../agenda_sections.ts';
import { AgendaItemPane } from '../touch/agenda_item_pane.tsx';
import { AgendaFilterBar, AgendaSuggestions, FollowedCrestsButton } from '../touch/agenda_parts.tsx';
import { AgendaSectionList, useFilteredSections } from '../touch/agenda_section_list.tsx';
import styles from './agenda_tv_layout.module.css';

const SCROLL_MS = 280;

/** The agenda tab on a television: sections, their rows, and a preview of the focused row. */
export function AgendaTvLayout(layout: AgendaLayoutProps) {
  const { content, actions } = layout;
  const { t } = useTranslation();
  const { sections, filterBar } = useFilteredSections(content);
  const [focusedRow, setFocusedRow] = useState<string>();
  const list = useRef<HTMLDivElement>(null);
  const items = sections.flatMap((section) => section.items);
  const preview = items.find(({ key }) => key === focusedRow) ?? items[0];
  const currentSection = sections.findIndex((section) => section.items.includes(preview!));

  const [chips, rows] = [useListFocus(), useListFocus()];
  const navigator = useListFocus();

  function showSection(index: number) {
    const { key, items: own } = sections[index]!;
    setFocusedRow(own[0]!.key);
    rows.currentIndex = items.indexOf(own[0]!);
    const view = list.current!;
    const section = view.querySelector<HTMLElement>(`[data-section="${key}"]`)!;
    scrollDown(view, { top: view.scrollTop }, section.offsetTop, SCROLL_MS);
  }
  const leaveSuggestions: KeyHandler = (event) => {
    if (stepAlong('vertical', event) >= 0) return false;
    if (items.length > 0) rows.focusItem(items.length - 1);
    else chips.requestFocus();
    return true;
  };
  return (
    <TvFocusScope>
      <div className={styles.page}>
        <header className={styles.header}>
          <div>
            <h1>{t('discovery.agenda.title')}</h1>
            <p>{t('discovery.agenda.tvSubtitle')}</p>
          </div>
          <TvFocusList focus={chips}>
            <AgendaFilterBar {...filterBar} />
          </TvFocusList>
        </header>
        <div data-focus-column>
          <TvFocusScope>
            <TvFocusList axis="vertical" focus={navigator} className={styles.navigator}>
              {sections.map((section, index) => (
                <PressableSurface
                  key={section.key}
                  onTap={() => showSection(index)}
                  cornerRadius={12}
                  shape="button"
                  showRing={false}
                >
                  {(focused) => (
                    <span
                      className={styles.link}
                      data-current={index === currentSection || undefined}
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
              <PressableSurface
                onTap={actions.openFollowPicker}
                cornerRadius={12}
                shape="button"
                showRing={false}
              >
                {(focused) => (
                  <span className={styles.link} data-focused={focused || undefined}>
                    <AppIcon glyph="add" size="1.2em" style={{ flex: 'none' }} />
                    {t('discovery.agenda.followSomethingElse')}
                  </span>
                )}
              </PressableSurface>
              <FollowedCrestsButton follows={content.follows} onTap={actions.openFollowPicker} large />
            </TvFocusList>
          </TvFocusScope>
        </div>
        <div ref={list} className={styles.list} data-focus-column>
          <TvFocusList
            axis="vertical"
            focus={rows}
            onFocusChange={(index) => {
              setFocusedRow(items[index]?.key);
              navigator.currentIndex = sections.findIndex((section) => section.items.includes(items[index]!));
            }}
          >
            <AgendaSectionList {...layout} sections={sections} tvLayout />
          </TvFocusList>
          <FocusArea onKey={leaveSuggestions}>
            <AgendaSuggestions {...layout} />
          </FocusArea>
        </div>
        {preview && (
          <FocusArea className={styles.preview} isColumn>
            <AgendaItemPane item={preview} actions={actions} tv />
          </FocusArea>
        )}
        <footer className={styles.hints}>
          <TvKeyHintBar hints={[{ keyLabel: 'OK', actionText: t('common.watch') }]} />
        </footer>
      </div>
    </TvFocusScope>
  );
}
