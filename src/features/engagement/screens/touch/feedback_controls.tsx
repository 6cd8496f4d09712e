/*
 * Building blocks that the touch feedback forms share: chips, a message field, a reply switch, a
 * send button, contact links and a sheet frame. The controls keep no form state, since values come
 * in as props and changes go out through callbacks. The exception is `useReasonChips`, which owns
 * a multiple choice and returns it in the shape the chip group expects.
 */
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { SwitchRow } from '#kit/controls/choices.tsx';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { SheetSurface } from '#kit/overlays/sheet_panel.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useEngagement } from '../../engagement_services.ts';
import type { FeedbackReason } from '../feedback_reasons.ts';
import styles from './feedback_controls.module.css';

/**
 * Becomes the `maxLength` of the text area, which counts UTF-16 units, so an emoji can take two or
 * more. The browser applies it to typing and pasting, not to a `value` set by code.
 */
const LONGEST_MESSAGE = 4000;

/**
 * Leaves the rule of choice to its owner: it reports the pressed id and draws whatever `selected`
 * then holds. A one-element list makes it a single choice, a growing list a multiple one.
 */
export const ChoiceChipGroup = <Id extends string>({
  ids,
  selected,
  labelOf,
  onToggle,
  disabled = false,
}: {
  ids: readonly Id[];
  selected: readonly Id[];
  labelOf: (id: Id) => string;
  onToggle: (id: Id) => void;
  disabled?: boolean;
}) => (
  <div className={styles.chips}>
    {ids.map((id) => (
      <button
        key={id}
        type="button"
        aria-pressed={selected.includes(id)}
        disabled={disabled}
        onClick={() => {
          selectionHaptic();
          onToggle(id);
        }}
      >
        {selected.includes(id) && <AppIcon glyph="check" size={16} />}
        {labelOf(id)}
      </button>
    ))}
  </div>
);

/** The props of a `ChoiceChipGroup` of reasons. `selected` is in the order of choosing. */
export function useReasonChips(ids: readonly FeedbackReason[]) {
  const { t } = useTranslation();
  const [selected, setSelected] = useState<readonly FeedbackReason[]>([]);
  return {
    ids,
    selected,
    // The id is part of the translation key, so a new reason needs a text under `feedback.reason`
    // as well.
    labelOf: (id: FeedbackReason) => t(`feedback.reason.${id}`),
    // Removes a chosen id, or appends a new one at the end, which keeps the order of choosing.
    // From [a, b], pressing a gives [b], and pressing it again gives [b, a]. A new array is built
    // each time because React skips an update that passes the same reference.
    onToggle: (id: FeedbackReason) =>
      setSelected(selected.includes(id) ? selected.filter((other) => other !== id) : [...selected, id]),
  };
}

export const FeedbackMessageField = ({
  value,
  onChange,
  hint,
  minLines,
  disabled = false,
}: {
  value: string;
  onChange: (text: string) => void;
  hint: string;
  minLines: number;
  disabled?: boolean;
}) => (
  <textarea
    className={styles.message}
    style={{ '--lines': minLines }}
    maxLength={LONGEST_MESSAGE}
    autoCapitalize="sentences"
    value={value}
    placeholder={hint}
    aria-label={hint}
    disabled={disabled}
    onChange={({ target }) => onChange(target.value)}
  />
);

export function ReplyWishRow(props: { value: boolean; onChange: (value: boolean) => void }) {
  const { t } = useTranslation();
  return <SwitchRow label={t('feedback.wantsReply')} detail={t('feedback.replyHint')} {...props} />;
}

/**
 * The caller decides whether there is anything to send: an undefined `onPress` reaches the button
 * unchanged. `busy` also picks the label.
 */
export function FeedbackSendButton(props: { busy: boolean; onPress: (() => void) | undefined }) {
  const { t } = useTranslation();
  return (
    <div className={styles.buttons}>
      <ActionButton
        variant="primary"
        label={t(props.busy ? 'feedback.sending' : 'feedback.send')}
        {...props}
      />
    </div>
  );
}

/** Shows only the addresses that are configured. */
export function ReachUsLinks() {
  const { t } = useTranslation();
  const { environment, platform } = useEngagement();
  const { communityUrl, supportEmail } = environment;
  // The promise is not awaited, so its rejection has to be caught here or it would surface as an
  // unhandled one.
  const open = (address: string) => void platform.device.openOutside(address).catch(ignoreExpectedFailure);
  // Without this the "or reach us" text would stand above an empty row.
  if (!communityUrl && !supportEmail) return null;
  return (
    <div className={styles.reach}>
      {t('feedback.orReachUs')}
      <div className={styles.buttons}>
        {communityUrl && <ActionButton icon="chat" label="Discord" onPress={() => open(communityUrl)} />}
        {supportEmail && (
          <ActionButton
            icon="email"
            label={t('feedback.email')}
            onPress={() => open(`mailto:${supportEmail}`)}
          />
        )}
      </div>
    </div>
  );
}

/**
 * The title is both the visible heading and the label of the surface, so the two cannot drift
 * apart.
 */
export const FeedbackSheetFrame = ({
  title,
  body,
  children,
}: {
  title: string;
  body: string;
  children: ReactNode;
}) => (
  <SheetSurface label={title}>
    <div className={styles.content}>
      <header>
        <h2>{title}</h2>
        <p>{body}</p>
      </header>
      {children}
    </div>
  </SheetSurface>
);
