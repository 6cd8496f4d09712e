import styles from './quality_tag.module.css';

const COLOURS = [
  [/4K|UHD/, '#ffd60a'],
  [/3D/, '#bf5af2'],
  [/FHD|1080|FULL/, '#30d158'],
  [/HD|720/, '#64d2ff'],
] as const;

/** Each class of quality has the same colour everywhere except in the filled badges of a channel's menu. */
export const qualityBadgeColour = (label: string) =>
  COLOURS.find(([pattern]) => pattern.test(label.toUpperCase()))?.[1] ?? '#aeaeb2';

export const QualityTag = ({ label }: { label: string }) => (
  <span className={styles.tag} style={{ color: qualityBadgeColour(label) }} dir="ltr">
    {label}
  </span>
);
