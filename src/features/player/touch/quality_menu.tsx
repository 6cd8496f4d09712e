/*
 * Shows the playing version on a chip and opens a menu for choosing another. The chip owns the
 * open state and holds the player controls while the menu is open. Chip and menu build their rows
 * from the same options, and both depend on rows and options having the same order. A choice
 * closes the menu first and reaches the caller only if it changes something.
 */
import { AnimatePresence, motion } from 'motion/react';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { lightHaptic, selectionHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useBackInterceptor } from '#kit/navigation/route_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatLine } from '#kit/theme/formats.ts';
import type { VersionOption } from '#text/version_menu.ts';
import { buildVersionMenu } from '#text/version_menu.ts';
import styles from './quality_menu.module.css';
import type { TouchControls } from './touch_controls.ts';

interface QualityMenuProps {
  controls: TouchControls;
  title: string;
  /** At least two. */
  options: readonly VersionOption[];
  /** Null until it is known, as while a channel opens. */
  currentStreamId: number | null;
  /** Whether the automatic choice is active; absent when the menu has no such entry. */
  isAutomatic?: boolean;
  isBusy: boolean;
  /** Null for the automatic choice. */
  onChoose: (option: VersionOption | null) => void;
  /** Shows the note that playback resumes at the same position. */
  resumes?: boolean;
}

/** A chip with the playing version, which opens a menu of all versions. */
export function QualityMenu({ controls, isBusy, ...menu }: QualityMenuProps) {
  const { t, i18n } = useTranslation();
  const [isOpen, setIsOpen] = useState(false);
  const { options, currentStreamId, isAutomatic } = menu;
  const { rows } = buildVersionMenu(options, t, i18n.language);
  // An unknown stream gives index -1, and `rows[-1]` is undefined, so `current` may be missing.
  const current = rows[options.findIndex(({ streamId }) => streamId === currentStreamId)];
  // The parts that exist are joined: "Auto · 1080p" when automatic with a known version, "Auto"
  // while the stream is unknown. If nothing is left, the general word for quality is used.
  const label =
    formatLine([isAutomatic && t('playerControls.qualityMenu.auto'), current?.version.shortLabel]) ||
    t('playerControls.quality');
  const close = () => setIsOpen(false);
  // `hold` returns its own release, which React runs as cleanup when the menu closes or the chip
  // unmounts. The controls therefore cannot remain held by a menu that is gone.
  useEffect(() => (isOpen ? controls.hold() : undefined), [controls, isOpen]);
  // While busy the chip is disabled and a spinner takes the place of the arrow. AnimatePresence
  // keeps a closed menu mounted until its fade of 0.12 s has ended.
  return (
    <div className={styles.anchor}>
      <button
        type="button"
        className={styles.chip}
        aria-label={`${t('playerControls.quality')}: ${label}`}
        aria-expanded={isOpen}
        disabled={isBusy}
        onClick={() => {
          selectionHaptic();
          setIsOpen(!isOpen);
        }}
      >
        {isBusy && <Spinner size={14} stroke={2} />}
        <span>{label}</span>
        {!isBusy && <AppIcon glyph="expand" size={18} />}
      </button>
      <AnimatePresence>{isOpen && <Menu {...menu} onClose={close} />}</AnimatePresence>
    </div>
  );
}

function Menu({
  title,
  options,
  currentStreamId,
  isAutomatic,
  onChoose,
  resumes,
  onClose,
}: Omit<QualityMenuProps, 'controls' | 'isBusy'> & { onClose: () => void }) {
  const { t, i18n } = useTranslation();
  const menu = useRef<HTMLDivElement>(null);
  const { rows, commonHint } = buildVersionMenu(options, t, i18n.language);
  // The menu is mounted only on opening, so this handler does not exist while just the chip is
  // shown.
  useBackInterceptor(() => {
    onClose();
    return true;
  });
  // Moves focus to the chosen row once, on mount. With no dependencies, a later change of version
  // does not pull the focus away, and if no row is checked the focus stays where it was.
  useEffect(() => menu.current?.querySelector<HTMLElement>('[aria-checked=true]')?.focus(), []);
  const choose = (option: VersionOption | null) => {
    onClose();
    // While the automatic choice is active no single version counts as current. If Auto is playing
    // stream 1, choosing stream 1 therefore still calls `onChoose` and fixes that version;
    // choosing Auto again does nothing.
    const isCurrent = option ? !isAutomatic && option.streamId === currentStreamId : isAutomatic;
    if (isCurrent) return;
    lightHaptic();
    onChoose(option);
  };
  // The automatic row depends on `isAutomatic` being defined: false still shows it, unchecked.
  // `rows[i]` and `options[i]` describe the same version, so sorting or filtering one list alone
  // would attach labels to the wrong streams. Pressing outside the menu closes it on pointer down,
  // before a click is complete.
  return (
    <>
      <div className={styles.around} onPointerDown={onClose} />
      <motion.div
        ref={menu}
        className={styles.menu}
        role="menu"
        aria-label={title}
        initial={{ opacity: 0, scale: 0.94, y: -8 }}
        animate={{ opacity: 1, scale: 1, y: 0 }}
        exit={{ opacity: 0, transition: { duration: 0.12 } }}
        transition={{ duration: 0.18, ease: 'easeOut' }}
      >
        <header className={styles.title}>
          <strong>{title}</strong>
          <small>{t('playerControls.qualityMenu.versions', { count: options.length })}</small>
          {commonHint && <p>{commonHint}</p>}
        </header>
        {isAutomatic !== undefined && (
          <QualityMenuRow
            badge="Auto"
            label={t('playerControls.qualityMenu.auto')}
            hint={t('playerControls.qualityMenu.autoHint')}
            isChosen={isAutomatic}
            onChoose={() => choose(null)}
          />
        )}
        {rows.map(({ menuLabel, hint, version }, i) => (
          <QualityMenuRow
            key={options[i]!.streamId}
            badge={version.shortLabel}
            label={menuLabel}
            hint={hint}
            isChosen={!isAutomatic && options[i]!.streamId === currentStreamId}
            onChoose={() => choose(options[i]!)}
          />
        ))}
        {resumes && (
          <footer className={styles.footer}>
            <AppIcon glyph="history" size={16} />
            {t('playerControls.qualityMenu.resume')}
          </footer>
        )}
      </motion.div>
    </>
  );
}

/**
 * One entry of the menu. `aria-checked` does more than inform screen readers, as the menu finds
 * the row to focus by it.
 */
const QualityMenuRow = ({
  badge,
  label,
  hint,
  isChosen,
  onChoose,
}: {
  /**
   * Null when the version has no short label; a video icon is drawn instead.
   */
  badge: string | null;
  label: string;
  /**
   * An empty hint leaves out its line.
   */
  hint: string;
  isChosen: boolean;
  onChoose: () => void;
}) => (
  <button
    type="button"
    className={styles.row}
    role="menuitemradio"
    aria-checked={isChosen}
    onClick={onChoose}
  >
    <b>{badge ?? <AppIcon glyph="video" size={20} />}</b>
    <span>
      {label}
      {hint && <small>{hint}</small>}
    </span>
    {isChosen && <AppIcon glyph="check" size={20} colour="var(--light-accent-colour)" />}
  </button>
);
