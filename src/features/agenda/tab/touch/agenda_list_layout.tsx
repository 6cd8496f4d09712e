import { useTranslation } from 'react-i18next';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { PullToRefresh } from '#kit/lists/pull_to_refresh.tsx';
import type { AgendaLayoutProps } from '../agenda_model.ts';
import styles from './agenda_list_layout.module.css';
import {
  AgendaFilterBar,
  AgendaLegend,
  AgendaSuggestions,
  FollowChips,
  FollowedCrestsButton,
} from './agenda_parts.tsx';
import { AgendaSectionList, useFilteredSections } from './agenda_section_list.tsx';

const SIDE_PANEL_FROM_WIDTH = 1000;

/** The agenda of phones and tablets. */
export function AgendaListLayout(layout: AgendaLayoutProps) {
  const { content, actions } = layout;
  const { t } = useTranslation();
  const { width, bottomBarClearance } = useLayoutMetrics();
  const { sections, filterBar } = useFilteredSections(content);
  const hasSidePanel = width >= SIDE_PANEL_FROM_WIDTH;
  return (
    <div className={styles.page}>
      {hasSidePanel && (
        <aside className={styles.side}>
          <FollowChips {...layout} />
          <AgendaLegend withLive />
        </aside>
      )}
      <PullToRefresh onRefresh={actions.reload}>
        <div className={styles.scroller}>
          <div className={styles.list} style={{ paddingBottom: bottomBarClearance }}>
            <header className={styles.header}>
              <h1>{t('discovery.agenda.title')}</h1>
              {!hasSidePanel && (
                <FollowedCrestsButton follows={content.follows} onTap={actions.openFollowPicker} />
              )}
              <p>{t('discovery.agenda.subtitle')}</p>
            </header>
            <AgendaFilterBar {...filterBar} />
            <AgendaSectionList {...layout} sections={sections} />
            <AgendaSuggestions {...layout} />
          </div>
        </div>
      </PullToRefresh>
    </div>
  );
}
