import type { ReactNode } from 'react';
import { ActionButton } from '../controls/action_button.tsx';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import styles from './notice_page.module.css';

export interface NoticeAction {
  label: string;
  /** Without it the action is shown and cannot be taken now. */
  onPress: (() => void) | undefined;
}

/** A whole page that says one thing, with what can be done about it; the first action is the one to take. */
export function NoticePage({
  glyph,
  title,
  text,
  actions = [],
  children,
}: {
  glyph: Glyph;
  title: string;
  text?: string;
  actions?: readonly NoticeAction[];
  children?: ReactNode;
}) {
  return (
    <main className={styles.page}>
      <div className={styles.content}>
        <span className={styles.badge}>
          <AppIcon glyph={glyph} size="2em" />
        </span>
        <h1>{title}</h1>
        {text && <p>{text}</p>}
        {children}
        {actions.length > 0 && (
          <div className={styles.actions}>
            {actions.map((action, index) => (
              <ActionButton
                key={action.label}
                look={index === 0 ? 'primary' : 'text'}
                autofocus={index === 0}
                {...action}
              />
            ))}
          </div>
        )}
      </div>
    </main>
  );
}
