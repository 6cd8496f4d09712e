/*
 * Shows all settings in one of two layouts: a list and a page that replace each other, or a side
 * bar with the page beside it. `pages` decides what appears, since a name without an entry is
 * dropped from both. Each layout keeps the name of the shown page in its own state. A tap in
 * either goes through `useChoose`, which runs the entry's `open` or else passes the name to that
 * state. Order, labels and icons come from the tables in `settings_pages.ts`, and the values in
 * the list from `ROW_VALUES`.
 */
import { AnimatePresence, motion } from 'motion/react';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { OptionRow } from '#kit/controls/choices.tsx';
import { RowGroup, RowPage } from '#kit/controls/rows.tsx';
import { useKit } from '#kit/kit_services.ts';
import { EASE_OUT_CUBIC } from '#kit/motion/curves.ts';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { useBackInterceptor, useRoute } from '#kit/navigation/route_context.ts';
import { SheetSurface } from '#kit/overlays/sheet_panel.tsx';
import { useIsInsideAppSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { ROW_VALUES } from './row_values.ts';
import styles from './settings_home.module.css';
import {
  SETTINGS_GROUPS,
  SETTINGS_PAGE_LABELS,
  type SettingsPageName,
  type SettingsPages,
  SIDE_BAR_PAGES,
} from './settings_pages.ts';

/**
 * All settings, for `showAdaptiveSheet`. Shows the list and one page in turn, or
 * side by side in a wide window.
 */
export function SettingsHome({ pages }: { pages: SettingsPages }) {
  // The layouts are separate components, so a change from one to the other mounts afresh and
  // forgets which page was open.
  return useIsInsideAppSheet() ? <WideSettings pages={pages} /> : <CompactSettings pages={pages} />;
}

function CompactSettings({ pages }: { pages: SettingsPages }) {
  const { t, i18n } = useTranslation();
  // Null stands for the list.
  const [open, setOpen] = useState<SettingsPageName | null>(null);
  const showList = () => {
    lightHaptic();
    setOpen(null);
  };
  // Active only while a page is open. Returning true reports Back as handled, so the settings stay
  // open and show the list again. While the list is showing, Back is left to whatever handles it
  // next.
  useBackInterceptor(() => {
    showList();
    return true;
  }, open !== null);
  // Pages slide in from the trailing edge.
  const side = i18n.dir() === 'rtl' ? -1 : 1;
  // The section's `key` changes with `open`, which makes `AnimatePresence` treat the list and a
  // page as different elements and animate between them. `initial={false}` keeps the first view
  // from sliding in. From left to right, `side` is 1: a new page starts at 100% and a returning
  // list at -30%. From right to left these become -100% and 30%.
  return (
    <SheetSurface className={styles.sheet}>
      <div className={styles.views}>
        <AnimatePresence initial={false} mode="popLayout">
          <motion.section
            key={open ?? 'list'}
            className={styles.view}
            initial={{ x: `${open ? side * 100 : side * -30}%`, opacity: open ? 1 : 0 }}
            animate={{ x: 0, opacity: 1 }}
            exit={{ x: `${open ? side * -30 : side * 100}%`, opacity: 0 }}
            transition={{ duration: 0.25, ease: EASE_OUT_CUBIC }}
          >
            {open ? (
              <>
                <header className={styles.pageHeader}>
                  <button type="button" aria-label={t('common.back')} onClick={showList}>
                    <AppIcon glyph="back" size={22} />
                  </button>
                  <PageIcon name={open} />
                  <h2>{t(SETTINGS_PAGE_LABELS[open].title)}</h2>
                </header>
                <PageContent name={open} pages={pages} />
              </>
            ) : (
              <>
                <ListHeader />
                <SettingsList pages={pages} onOpen={setOpen} />
              </>
            )}
          </motion.section>
        </AnimatePresence>
      </div>
    </SheetSurface>
  );
}

/**
 * The children follow the title. The wide layout puts its close button there; the narrow one
 * passes none.
 */
function ListHeader({ children }: { children?: ReactNode }) {
  const { t } = useTranslation();
  return (
    <header className={styles.listHeader}>
      <span className={styles.badge}>
        <AppIcon glyph="settings" size={24} />
      </span>
      <div>
        <h2>{t('settings.title')}</h2>
        <p>{t('settings.subtitle')}</p>
      </div>
      {children}
    </header>
  );
}

/**
 * Rows appear in the order of `SETTINGS_GROUPS`, whatever the order of the keys in `pages`.
 */
function SettingsList({ pages, onOpen }: { pages: SettingsPages; onOpen: (page: SettingsPageName) => void }) {
  const { t } = useTranslation();
  return (
    <div className={styles.scrolled}>
      <RowPage>
        {SETTINGS_GROUPS.map((group) => {
          // A group without any registered page is left out with its heading. With only
          // `videoQuality` and `termsOfUse` registered, two of the seven groups remain.
          const standing = group.pages.filter((name) => pages[name]);
          return (
            standing.length > 0 && (
              <RowGroup key={group.title} title={t(group.title)}>
                {standing.map((name) => (
                  <SettingsRow key={name} name={name} pages={pages} onOpen={onOpen} />
                ))}
              </RowGroup>
            )
          );
        })}
      </RowPage>
    </div>
  );
}

/**
 * Takes the place of a missing value hook, so that a row calls one value hook in either case.
 */
const useNoValue = () => undefined;

export function SettingsRow({
  name,
  pages,
  onOpen,
}: {
  name: SettingsPageName;
  pages: SettingsPages;
  /**
   * Called only for an entry without `open`; the others are handled inside `useChoose`.
   */
  onOpen: (page: SettingsPageName) => void;
}) {
  const { t } = useTranslation();
  const choose = useChoose(pages, onOpen);
  // Which hook runs depends on `name`, so the name must not change while a row is mounted, or
  // React would see different hooks between renders. `SettingsList` ensures this by using the name
  // as the key.
  const useValue = ROW_VALUES[name] ?? useNoValue;
  const { glyph, accent, title } = SETTINGS_PAGE_LABELS[name];
  return (
    <OptionRow
      icon={glyph}
      iconColour={accent}
      label={t(title)}
      value={useValue()}
      onPress={() => choose(name)}
      chevron
    />
  );
}

function WideSettings({ pages }: { pages: SettingsPages }) {
  const { t } = useTranslation();
  const { device } = useKit();
  const { close } = useRoute();
  // The filter keeps the order of the side bar. Names that are not in `SIDE_BAR_PAGES`, such as
  // `chat` or `termsOfUse`, have no entry here even when they are registered.
  const standing = SIDE_BAR_PAGES.filter((name) => pages[name]);
  // Starts on the first entry that has content of its own, because an entry with `open` has
  // nothing to show in the column. If there is none, the selection is undefined and the column is
  // left out. The function runs on mount only, so a later change of `pages` does not move the
  // selection.
  const [selected, setSelected] = useState<SettingsPageName | undefined>(() =>
    standing.find((name) => pages[name] && 'Page' in pages[name]),
  );
  // An entry with `open` does not reach `setSelected`, so the page shown before and its
  // highlighted entry stay as they are.
  const choose = useChoose(pages, setSelected);
  // Undefined exactly when nothing is selected.
  const labels = selected && SETTINGS_PAGE_LABELS[selected];
  return (
    <div className={styles.dialog}>
      <ListHeader>
        <button type="button" aria-label={t('common.close')} onClick={() => close()}>
          <AppIcon glyph="close" size={22} />
        </button>
      </ListHeader>
      <div className={styles.columns}>
        <nav>
          {standing.map((name) => {
            const { glyph, accent, title } = SETTINGS_PAGE_LABELS[name];
            return (
              <button
                key={name}
                type="button"
                className={styles.entry}
                style={{ '--accent': accent }}
                aria-current={name === selected ? 'page' : undefined}
                onClick={() => choose(name)}
              >
                <AppIcon glyph={glyph} size={20} colour={name === selected ? accent : undefined} />
                <span>{t(title)}</span>
              </button>
            );
          })}
          <small dir="ltr">v{device.appVersionString ?? '…'}</small>
        </nav>
        {selected && labels && (
          <motion.section
            key={selected}
            className={styles.widePage}
            initial={{ opacity: 0 }}
            animate={{ opacity: 1 }}
            transition={{ duration: 0.25 }}
          >
            <header className={styles.pageHeader}>
              <PageIcon name={selected} />
              <div>
                <h2>{t(labels.title)}</h2>
                {labels.subtitle && <p>{t(labels.subtitle)}</p>}
              </div>
            </header>
            <PageContent name={selected} pages={pages} />
          </motion.section>
        )}
      </div>
    </div>
  );
}

/**
 * The accent is handed to the stylesheet as the custom property `--accent`; the glyph itself gets
 * no colour here.
 */
const PageIcon = ({ name }: { name: SettingsPageName }) => {
  const { glyph, accent } = SETTINGS_PAGE_LABELS[name];
  return (
    <span className={styles.pageIcon} style={{ '--accent': accent }}>
      <AppIcon glyph={glyph} size={20} />
    </span>
  );
};

/**
 * Leaves the scrolling container empty if the entry is missing or has only `open`. A page
 * therefore needs no scrolling container of its own.
 */
function PageContent({ name, pages }: { name: SettingsPageName; pages: SettingsPages }) {
  const page = pages[name];
  return <div className={styles.scrolled}>{page && 'Page' in page && <page.Page />}</div>;
}

/** Returns a function that shows an entry's page, or calls its `open` if it has no page. */
function useChoose(pages: SettingsPages, show: (name: SettingsPageName) => void) {
  // Read here and not in the returned function, because that function runs in a click handler,
  // where hooks cannot be called.
  const screen = useScreen();
  return (name: SettingsPageName) => {
    lightHaptic();
    // Looked up at the time of the tap. `open` is tested first, so it wins over showing a page.
    const page = pages[name];
    if (page && 'open' in page) page.open(screen);
    else show(name);
  };
}
