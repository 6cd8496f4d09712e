import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import { OptionRow } from './choices.tsx';
import { qualityBadgeColour } from './quality_tag.tsx';

const ICONS = [
  [/4K|UHD/i, 'quality4k'],
  [/3D/i, 'quality3d'],
  [/FHD|1080|FULL/i, 'quality'],
  [/HD|720/i, 'qualityHd'],
] as const;

export const qualityIcon = (label: string): Glyph =>
  ICONS.find(([pattern]) => pattern.test(label))?.[1] ?? 'qualityOther';

/** One version in a list of versions, for touch and remote. */
export const QualityChoiceRow = ({
  label,
  quality = label,
  detail,
  selected,
  autofocus = selected,
  onSelect,
}: {
  label: string;
  /** The provider's label, which decides the icon when `label` is a translation. */
  quality?: string;
  detail?: string | undefined;
  selected: boolean;
  autofocus?: boolean;
  onSelect: () => void;
}) => (
  <OptionRow
    icon={qualityIcon(quality)}
    iconColour={qualityBadgeColour(quality)}
    label={label}
    detail={detail || undefined}
    trailing={selected && <AppIcon glyph="check" size="1.4em" />}
    pressed={selected}
    autofocus={autofocus}
    onPress={onSelect}
  />
);
