import type { CSSProperties, ReactNode } from 'react';
import { tvScaled } from '../layout/tv_scale.ts';
import { PressableSurface } from '../pressable/pressable_surface.tsx';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import { AppTheme } from '../theme/app_theme.ts';
import styles from './faces.module.css';
import { TvFocusCard } from './tv_focus_card.tsx';

interface Decoration {
  focused: boolean;
  selected?: boolean;
  cornerRadius: number;
}

/** Focused things are white, selected ones violet. */
export const focusDecoration = ({
  focused,
  selected = false,
  cornerRadius,
  base = 'transparent',
}: Decoration & { base?: string }): CSSProperties => ({
  background: focused ? '#fffffff2' : selected ? AppTheme.selectionColour : base,
  borderRadius: tvScaled(cornerRadius),
});

/** Like `focusDecoration`, for a tile that also has a background when unfocused. */
export function tileDecoration({
  focused,
  selected = false,
  cornerRadius,
  fill = '#ffffff24',
  border = '#ffffff4d',
}: Decoration & { fill?: string | undefined; border?: string | undefined }): CSSProperties {
  const colour = focused ? '#fff' : selected ? AppTheme.selectionColour : null;
  return {
    background: colour ?? fill,
    border: `1.5px solid ${colour ?? border}`,
    borderRadius: tvScaled(cornerRadius),
  };
}

/** A box with the focus decoration, and a text and icon colour that is readable on it. */
export function FocusStateSurface({
  focused,
  selected = false,
  cornerRadius,
  fill,
  padding,
  width,
  height,
  alignment,
  className = '',
  children,
}: Decoration & {
  fill?: string | undefined;
  padding?: CSSProperties['padding'];
  width?: CSSProperties['width'];
  height?: CSSProperties['height'];
  /** Horizontal alignment of the content. */
  alignment?: 'start' | 'center' | 'end' | undefined;
  className?: string;
  children: ReactNode | ((contentColour: string) => ReactNode);
}) {
  return (
    <div
      className={`${styles.face} ${focused ? styles.focused : ''} ${className}`}
      style={{
        ...tileDecoration({ focused, selected, cornerRadius, fill }),
        padding,
        width,
        height,
        justifyContent: alignment,
      }}
    >
      {typeof children === 'function' ? children(focused ? AppTheme.inkColour : '#fff') : children}
    </div>
  );
}

/** A small button with an icon. */
export const TvFocusButton = ({
  glyph,
  label,
  onSelect,
  autofocus,
}: {
  glyph: Glyph;
  label: string;
  onSelect?: (() => void) | undefined;
  autofocus?: boolean | undefined;
}) => (
  <TvFocusCard shape="button" cornerRadius={12} onSelect={onSelect} autofocus={autofocus} label={label}>
    {(focused) => (
      <FocusStateSurface
        focused={focused}
        cornerRadius={12}
        width={tvScaled(40)}
        height={tvScaled(40)}
        alignment="center"
      >
        <AppIcon glyph={glyph} size={tvScaled(18)} />
      </FocusStateSurface>
    )}
  </TvFocusCard>
);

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
  <div
    className={`${styles.action} ${focused ? styles.focused : ''}`}
    style={focusDecoration({ focused, cornerRadius: 12, base: '#ffffff0f' })}
  >
    <AppIcon glyph={icon} size={tvScaled(iconSize)} colour={focused ? undefined : iconColour} />
    <span>{label}</span>
  </div>
);

/** A focus ring for a read-only section. It is drawn just outside its parent. */
export const SectionFocusRing = () => <i className={styles.sectionRing} />;
