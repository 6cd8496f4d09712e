import { useTranslation } from 'react-i18next';
import type { TitleLook } from '#core/titles.ts';
import { TvProgressBar } from '../focus/tv_controls.tsx';
import { TitlePicture } from '../images/title_picture.tsx';
import { tvScaled } from '../layout/tv_scale.ts';
import { Spinner } from '../motion/spinner.tsx';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import styles from './tv_resume_picture.module.css';

/** In design units, without the caption below. */
export const TV_RESUME = { width: 320, height: 180 };

/** The picture of a title to resume, inside its focus ring. A `TvCardCaption` below it has the name. */
export function TvResumePicture({
  title,
  note,
  icon,
  watched,
  isBusy = false,
}: {
  title: TitleLook;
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
      <TitlePicture title={title} frame="wide" />
      <span className={styles.note}>
        {icon && <AppIcon glyph={icon} size="1.1em" />}
        {note}
      </span>
      {watched !== undefined && (
        <div className={styles.watched}>
          <TvProgressBar value={watched} height={5} fill="var(--accent-colour)" track="#ffffff40" />
        </div>
      )}
      {isBusy && (
        <div className={styles.veil}>
          <Spinner size={36} label={t('common.loading')} />
        </div>
      )}
    </div>
  );
}
