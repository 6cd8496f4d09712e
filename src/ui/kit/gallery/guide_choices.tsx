/*
 * Offers two buttons that look alike but sit in different wrappers, one a focus card, the other a
 * pressable surface. Either wrapper handles the press and hands its focus state to the shared
 * `ActionRow`, which does the drawing and knows nothing of the action.
 */
import { TvFocusCard } from '../focus/tv_focus_card.tsx';
import { tvScaled } from '../layout/tv_scale.ts';
import { PressableSurface } from '../pressable/pressable_surface.tsx';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import styles from './guide_choices.module.css';

interface RowAction {
  label: string;
  icon: Glyph;
  onTap: () => void;
  autofocus?: boolean | undefined;
}

/** One entry of a television dialog. */
export const TvMenuAction = ({
  label,
  icon,
  iconColour,
  onTap,
  autofocus,
}: RowAction & { iconColour?: string | undefined }) => (
  <TvFocusCard shape="list" cornerRadius={12} onSelect={onTap} autofocus={autofocus}>
    {(focused) => (
      <ActionRow focused={focused} label={label} icon={icon} iconColour={iconColour} iconSize={22} />
    )}
  </TvFocusCard>
);

/** One choice for a programme of the guide, by remote and by touch. */
export const GuideChoiceButton = ({ label, icon, onTap, autofocus = false }: RowAction) => (
  <PressableSurface shape="list" cornerRadius={12} onTap={onTap} autofocus={autofocus}>
    {(focused) => <ActionRow focused={focused} label={label} icon={icon} iconSize={20} />}
  </PressableSurface>
);

/**
 * Callers pass the icon size unscaled, 22 or 20, because the scaling happens here; scaling it
 * before as well would apply it twice. A focused row drops `iconColour`, so the icon's own colour
 * cannot clash with the focused style.
 */
const ActionRow = ({
  focused,
  label,
  icon,
  iconColour,
  iconSize,
}: {
  focused: boolean;
  label: string;
  icon: Glyph;
  iconColour?: string | undefined;
  iconSize: number;
}) => (
  <div className={`${styles.action} ${focused ? styles.focused : ''}`}>
    <AppIcon glyph={icon} size={tvScaled(iconSize)} colour={focused ? undefined : iconColour} />
    <span>{label}</span>
  </div>
);
