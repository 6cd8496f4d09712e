import { type Dispatch, type SetStateAction, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Spinner } from '#kit/motion/spinner.tsx';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { MOST_ATTACHMENTS } from '../../services/feedback_service.ts';
import { normaliseScreenshot } from '../../services/normalise_screenshot.ts';
import styles from './feedback_screen.module.css';

export function AttachmentStrip({
  attachments,
  onChange,
  disabled,
}: {
  attachments: readonly Blob[];
  onChange: Dispatch<SetStateAction<readonly Blob[]>>;
  disabled: boolean;
}) {
  const { t } = useTranslation();
  const screen = useScreen();
  const [isPicking, setIsPicking] = useState(false);
  const room = MOST_ATTACHMENTS - attachments.length;

  const pickScreenshots = async (files: readonly File[]) => {
    setIsPicking(true);
    let hasFailed = false;
    for (const file of files.slice(0, room)) {
      const picture = await normaliseScreenshot(file);
      if (picture) onChange((before) => [...before, picture]);
      else hasFailed = true;
    }
    setIsPicking(false);
    if (hasFailed) showErrorToast(screen, t('feedback.attachmentFailed'));
  };

  return (
    <section className={styles.attachments}>
      <h2>{t('feedback.attachments')}</h2>
      <div className={styles.strip}>
        {attachments.map((picture, index) => (
          <div key={index} className={styles.thumbnail}>
            <Thumbnail picture={picture} />
            <button
              type="button"
              aria-label={t('feedback.removeAttachment')}
              disabled={disabled}
              onClick={() => onChange((before) => before.filter((other) => other !== picture))}
            >
              <AppIcon glyph="close" size={16} />
            </button>
          </div>
        ))}
        {room > 0 && !disabled && (
          <label className={styles.add}>
            {isPicking ? <Spinner size={22} /> : <AppIcon glyph="add" size={26} />}
            {t('feedback.addAttachment')}
            <input
              type="file"
              accept="image/*"
              multiple={room > 1}
              disabled={isPicking}
              onChange={({ target }) => {
                void pickScreenshots([...(target.files ?? [])]);
                // Otherwise choosing the same file again would not count as a change.
                target.value = '';
              }}
            />
          </label>
        )}
      </div>
      <small>{t('feedback.attachmentLimit')}</small>
    </section>
  );
}

function Thumbnail({ picture }: { picture: Blob }) {
  const [address, setAddress] = useState<string>();
  useEffect(() => {
    const created = URL.createObjectURL(picture);
    setAddress(created);
    return () => URL.revokeObjectURL(created);
  }, [picture]);
  return <img src={address} alt="" />;
}
