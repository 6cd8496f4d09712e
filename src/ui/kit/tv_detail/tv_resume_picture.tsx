import { useTranslation } from 'react-i18next';
import { TvProgressBar } from '../focus/tv_controls.tsx';
import { NetworkImage } from '../images/network_image.tsx';
import { tvScaled } from '../layout/tv_scale.ts';
import { Spinner } from '../motion/spinner.tsx';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import styles from './tv_resume_picture.module.css';

/** In design units, without the caption below. */
export const TV_RESUME = { width: 320, height: 180 };

/** The picture of a title to resume, inside its focus ring. A `TvCardCaption` below it has the name. */
export function TvResumePicture({
  imageUrl,
  note,
  icon,
  watched,
  isBusy = false,
}: {
  imageUrl: string | null | undefined;
  /** Says how much is left, or what comes next. */
  note: string;
  icon?: Glyph | undefined;
  /** 0 to 1. Without it there is nothing to resume yet. */
  watched?: number | undefined;
  isBusy?: boolean;
}) {
  const { t } = useTranslation();
  return (
    <div
      className={styles.picture}
      data-waiting={watched === undefined || undefined}
      style={{ width: tvScaled(TV_RESUME.width), height: tvScaled(TV_RESUME.height) }}
    >
      <NetworkImage
        address={imageUrl}
        fallback={<AppIcon glyph="filmPlaceholder" size={tvScaled(40)} className={styles.placeholder} />}
      />
      <div className={styles.cover}>
        <span>
          {icon && <AppIcon glyph={icon} size="1.1em" />}
          {note}
        </span>
        {watched !== undefined && (
          <TvProgressBar value={watched} height={5} fill="var(--accent-colour)" track="#ffffff40" />
        )}
      </div>
      {isBusy && (
        <div className={styles.veil}>
          <Spinner size={36} label={t('common.loading')} />
        </div>
      )}
    </div>
  );
}
