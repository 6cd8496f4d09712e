import { useTranslation } from 'react-i18next';
import type { CastMember } from '#features/metadata';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { GrowingList } from '#kit/lists/growing_list.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { castNamesOf } from '../../data/title_lists.ts';
import { Inset, Strip, TitleSection } from '../../parts/sections.tsx';
import { useTitles } from '../../titles_services.ts';
import styles from './cast.module.css';

const MOST_IN_GRID = 12;
const MOST_NAMES = 8;

/** The cast with portraits, or else the provider's list of names. A portrait opens the person's page. */
export function CastSection({
  cast,
  names,
}: {
  cast: readonly CastMember[] | null | undefined;
  /** Separated by commas. */
  names?: string | null | undefined;
}) {
  const { t } = useTranslation();
  const { isWideLayout } = useLayoutMetrics();
  const title = t('playerControls.casting');
  if (cast?.length && !isWideLayout)
    return (
      <TitleSection title={title}>
        <Strip gap={16}>
          <GrowingList items={cast}>
            {(member) => <CastAvatar key={keyOf(member)} member={member} size={72} variant="tile" />}
          </GrowingList>
        </Strip>
      </TitleSection>
    );
  if (cast?.length)
    return (
      <TitleSection title={title} count={cast.length}>
        <Inset>
          <div className={styles.grid}>
            {cast.slice(0, MOST_IN_GRID).map((member) => (
              <CastAvatar key={keyOf(member)} member={member} size={52} variant="card" />
            ))}
          </div>
        </Inset>
      </TitleSection>
    );
  const shown = [...new Set(castNamesOf(names))].slice(0, MOST_NAMES);
  if (shown.length === 0) return null;
  return (
    <TitleSection title={title}>
      <Inset>
        <ul className={styles.names}>
          {shown.map((name) => (
            <li key={name}>{name}</li>
          ))}
        </ul>
      </Inset>
    </TitleSection>
  );
}

const keyOf = ({ id, name, character }: CastMember) => `${id} ${name} ${character}`;

function CastAvatar({
  member,
  size,
  variant,
}: {
  member: CastMember;
  size: number;
  variant: 'tile' | 'card';
}) {
  const { titleLinks } = useTitles();
  const { id, name, character, profileUrl } = member;
  const open = (tmdbId: number) => {
    lightHaptic();
    void titleLinks.open('person', { tmdbId, name, photoUrl: profileUrl ?? undefined });
  };
  return (
    <PressableSurface cornerRadius={14} onTap={id ? () => open(id) : undefined}>
      {() => (
        <div className={styles[variant]} style={{ '--size': `${size}px` }}>
          <NetworkImage
            address={profileUrl}
            width={size}
            height={size}
            className={styles.portrait}
            fallback={<AppIcon glyph="person" size={size * 0.44} colour="var(--veil-30)" />}
          />
          <span className={styles.text}>
            <b dir="auto">{name}</b>
            {character && <small dir="auto">{character}</small>}
          </span>
          {variant === 'card' && <AppIcon glyph="chevronRight" size={18} colour="var(--veil-30)" />}
        </div>
      )}
    </PressableSurface>
  );
}
