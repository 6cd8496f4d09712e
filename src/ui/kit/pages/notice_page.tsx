/*
 * Stacks an icon, a title, an optional text, the caller's own content and a row of buttons into a
 * page. The text and the button row leave no element behind when they are empty.
 */
import type { ReactNode } from 'react';
import { ActionButton } from '../controls/action_button.tsx';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import styles from './notice_page.module.css';

/**
 * The label doubles as the React key, so two actions of one notice must not share a label.
 */
export interface NoticeAction {
  label: string;
  /** Undefined disables the action. */
  onPress: (() => void) | undefined;
}

/** A full-page notice with actions. The first action is the primary one. */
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
  /**
   * Order matters: index 0 also takes the autofocus, and the later ones get the `text` variant.
   */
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
                variant={index === 0 ? 'primary' : 'text'}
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
