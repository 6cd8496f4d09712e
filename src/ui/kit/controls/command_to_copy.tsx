import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useKit } from '../kit_services.ts';
import styles from './command_to_copy.module.css';
import { IconButton } from './icon_button.tsx';

/** A command for the terminal, with a button that copies it. A remote has nowhere to paste it. */
export function CommandToCopy({ command }: { command: string }) {
  const { t } = useTranslation();
  const { device, platform } = useKit();
  const [isCopied, setCopied] = useState(false);
  const copy = () =>
    platform.surroundings.writeClipboard(command).then(
      () => setCopied(true),
      // The browser forbids it. The command can still be selected by hand.
      () => {},
    );
  return (
    <div className={styles.command}>
      <code dir="ltr">{command}</code>
      {!device.isTvDevice && (
        <IconButton
          glyph={isCopied ? 'check' : 'copy'}
          label={t(isCopied ? 'errors.commandCopied' : 'errors.copyCommand')}
          onPress={() => void copy()}
        />
      )}
    </div>
  );
}
