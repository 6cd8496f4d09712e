/*
 * Draws one film shared by two people as a single pressable list row. The film gives the picture,
 * the facts and both roles, while the catalogue matcher decides whether the row is dimmed. Picture
 * lengths are multiplied by the television scale factor, and the press props go through untouched
 * to the surface, which reports focus back to the row's content.
 */
import { useCatalogueMatcher } from '#features/catalogue';
import type { SharedFilm } from '#features/metadata';
import { AvailabilityBadge, StarRating } from '#features/posters';
import { tvScaled, useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { PressableSurface, type PressableSurfaceProps } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { CreditPicture } from './credit_picture.tsx';
import styles from './shared_film_row.module.css';

/** A film that two people made together, with the role of each. */
export function SharedFilmRow({
  film,
  firstName,
  secondName,
  ...press
}: Pick<PressableSurfaceProps, 'onTap' | 'focusNode' | 'scrollAlignment'> & {
  film: SharedFilm;
  /**
   * Must name the person whose part is in `person1Role`, and `secondName` the one in
   * `person2Role`. Swapped names would put each role on the wrong person.
   */
  firstName: string;
  secondName: string;
}) {
  const scale = useTvScaleFactor();
  const { title, year, rating } = film;
  const isMissing = useCatalogueMatcher().availability(film) === 'missing';
  // The flags become `undefined` instead of false, so the data attributes are absent and a
  // selector on their mere presence works.
  return (
    <PressableSurface shape="list" cornerRadius={16} showRing {...press}>
      {(focused) => (
        <div className={styles.row} data-focused={focused || undefined} data-dimmed={isMissing || undefined}>
          <div className={styles.face}>
            <CreditPicture credit={film} width={90 * scale} height={130 * scale} radius={10 * scale} />
            <span className={styles.cornerDot}>
              <AvailabilityBadge title={film} size={22} />
            </span>
          </div>
          <div className={styles.about}>
            <h3 dir="auto">{title}</h3>
            <p>
              {year}
              {!!year && !!rating && ' · '}
              <StarRating rating={rating} />
            </p>
            <div className={styles.roles}>
              <RoleChip name={firstName} part={film.person1Role} colour="var(--accent-colour)" />
              <RoleChip name={secondName} part={film.person2Role} colour="#a3a5ab" />
            </div>
          </div>
          <AppIcon
            glyph="chevronRight"
            size={tvScaled(22)}
            colour={focused ? 'var(--veil-85)' : '#ffffff59'}
          />
        </div>
      )}
    </PressableSurface>
  );
}

/**
 * Shows the first word of the name before the part, so "Ana Maria Lopez" as "Pilot" reads "Ana ·
 * Pilot". A null or empty part renders no chip at all.
 */
const RoleChip = ({ name, part, colour }: { name: string; part: string | null; colour: string }) =>
  part && (
    <span className={styles.role} style={{ '--chip-colour': colour }}>
      <b>{name.split(' ')[0]}</b> · {part}
    </span>
  );
