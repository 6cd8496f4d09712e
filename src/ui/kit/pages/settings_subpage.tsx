import type { ReactNode } from 'react';
import { PageFrame } from './page_frame.tsx';

/** A settings page with its title and a back button. */
export const SettingsSubpage = ({ title, children }: { title: string; children: ReactNode }) => (
  <PageFrame title={title} isFlush>
    <div style={{ maxWidth: 720, marginInline: 'auto' }}>{children}</div>
  </PageFrame>
);
