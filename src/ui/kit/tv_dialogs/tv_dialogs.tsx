/*
 * Builds the choice, question, menu and QR code dialogs for the remote. Each show function pushes
 * its content through the shared dialog route, and the content ends the dialog with the route's
 * close function, whose value becomes the promise's result. Every dialog marks the control that
 * takes the focus first, so that the remote has a place to start from.
 */
import { useTranslation } from 'react-i18next';
import { TvFocusList } from '../focus/tv_focus_list.tsx';
import { tvScaled } from '../layout/tv_scale.ts';
import { useRoute } from '../navigation/route_context.ts';
import type { ScreenContext } from '../screen_context.ts';
import { AppIcon } from '../theme/app_icon.tsx';
import { presentTvDialog } from './tv_dialog_frame.tsx';
import styles from './tv_dialogs.module.css';
import { TvQrTile } from './tv_qr_tile.tsx';
import { TvOptionRow, TvPillButton } from './tv_rows.tsx';

interface Choice {
  title: string;
  body: string;
  /**
   * The result is an index into this list. The first option gives 0, so callers must compare with
   * undefined instead of testing for a truthy value.
   */
  options: readonly string[];
  /** If it is out of range, the first option is focused and none is ticked. */
  currentIndex: number;
}

/** Resolves with the chosen index, or undefined if dismissed. */
export const showTvChoiceDialog = (screen: ScreenContext, choice: Choice) =>
  presentTvDialog<number>(screen, { width: 560, content: <ChoiceDialog {...choice} /> });

function ChoiceDialog({ title, body, options, currentIndex }: Choice) {
  const { close } = useRoute();
  // Clamps the index into the list for the focus alone: with three options, 7 gives 2 and -1 gives
  // 0. The tick is compared with the unclamped index, so an index out of range ticks no row.
  const focusedIndex = Math.min(Math.max(currentIndex, 0), options.length - 1);
  return (
    <>
      <h2>{title}</h2>
      <p className={styles.body}>{body}</p>
      <TvFocusList axis="vertical" firstIndex={focusedIndex} className={styles.options}>
        {options.map((option, index) => (
          <TvOptionRow
            key={index}
            label={option}
            autofocus={index === focusedIndex}
            onActivate={() => close(index)}
            trailing={
              index === currentIndex && (
                <AppIcon glyph="check" size={tvScaled(22)} colour="var(--good-colour)" />
              )
            }
          />
        ))}
      </TvFocusList>
    </>
  );
}

interface Question {
  title: string;
  body: string;
  confirmLabel: string;
  /**
   * Left out, it becomes the translated word for cancel.
   */
  cancelLabel?: string;
  /** Without a cancel button the dialog is only a notice. */
  hasCancelButton?: boolean;
  /**
   * Counts as true when left out, so a harmless question has to pass false to get a plain confirm
   * button.
   */
  isDestructive?: boolean;
}

/** True only when the confirm button was pressed. */
export const showTvConfirmDialog = async (screen: ScreenContext, question: Question) =>
  (await presentTvDialog(screen, { width: 600, content: <ConfirmDialog {...question} /> })) === true;

/**
 * Closes with true or false. Back closes with undefined, which the strict comparison in the caller
 * turns into false, so cancelling and dismissing look the same from outside. The focus starts on
 * the cancel button, so a hasty press confirms nothing. In a notice the confirm button is the only
 * one and takes the focus instead.
 */
function ConfirmDialog({
  title,
  body,
  confirmLabel,
  cancelLabel,
  hasCancelButton = true,
  isDestructive = true,
}: Question) {
  const { t } = useTranslation();
  const { close } = useRoute();
  return (
    <>
      <h2>{title}</h2>
      <p className={styles.question}>{body}</p>
      <TvFocusList className={styles.buttons}>
        {hasCancelButton && (
          <TvPillButton label={cancelLabel ?? t('common.cancel')} autofocus onActivate={() => close(false)} />
        )}
        <TvPillButton
          label={confirmLabel}
          destructive={isDestructive}
          autofocus={!hasCancelButton}
          onActivate={() => close(true)}
        />
      </TvFocusList>
    </>
  );
}

export interface TvMenuOption {
  title: string;
  subtitle?: string;
  isDestructive?: boolean;
}
interface Menu {
  title: string;
  subtitle: string;
  options: readonly TvMenuOption[];
}

/** Resolves with the chosen index, or undefined if dismissed. */
export const showTvMenuDialog = (screen: ScreenContext, menu: Menu) =>
  presentTvDialog<number>(screen, { width: 520, content: <MenuDialog {...menu} /> });

/**
 * Closes with the position of the chosen option, so the caller has to look it up in the same list,
 * in the same order. The first option takes the focus.
 */
function MenuDialog({ title, subtitle, options }: Menu) {
  const { close } = useRoute();
  return (
    <>
      <h2 className={styles.oneLine}>{title}</h2>
      <p className={styles.body}>{subtitle}</p>
      <TvFocusList axis="vertical" className={styles.options}>
        {options.map((option, index) => (
          <TvOptionRow
            key={index}
            label={option.title}
            detail={option.subtitle}
            destructive={option.isDestructive}
            autofocus={index === 0}
            onActivate={() => close(index)}
          />
        ))}
      </TvFocusList>
    </>
  );
}

export interface TvQrLink {
  label: string;
  link: string;
  caption: string;
}
interface QrLinks {
  title: string;
  /**
   * Two or more links widen the dialog from 440 to 720. The link itself is the key of its list
   * item, so no link may appear twice.
   */
  links: readonly TvQrLink[];
}

/** Shows links as QR codes to scan with a phone. */
export const showTvQrDialog = (screen: ScreenContext, qr: QrLinks) =>
  presentTvDialog<void>(screen, { width: qr.links.length > 1 ? 720 : 440, content: <QrDialog {...qr} /> });

/**
 * The QR code holds the whole link, while the small text below leaves out a leading web or mail
 * scheme to be easier to read. The close button is the only control and resolves the promise with
 * undefined, as Back does.
 */
function QrDialog({ title, links }: QrLinks) {
  const { t } = useTranslation();
  const { close } = useRoute();
  return (
    <div className={styles.qr}>
      <h2>{title}</h2>
      <ul>
        {links.map(({ label, link, caption }) => (
          <li key={link}>
            <TvQrTile text={link} />
            <strong>{label}</strong>
            <span>{caption}</span>
            <small>{link.replace(/^(https?:\/\/|mailto:)/i, '')}</small>
          </li>
        ))}
      </ul>
      <TvPillButton label={t('common.close')} autofocus onActivate={() => close()} />
    </div>
  );
}
