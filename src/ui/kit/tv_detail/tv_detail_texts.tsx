import { tvScaled } from '../layout/tv_scale.ts';
import styles from './tv_detail.module.css';

/** Short facts on one line. Empty ones are left out, and the line keeps its height without any. */
export const TvMetaLine = ({ parts }: { parts: readonly (string | number | null | undefined)[] }) => (
  <p className={styles.meta}>
    {parts
      .map((part) => String(part ?? '').trim())
      .filter(Boolean)
      .map((part, index) => (
        <span key={index}>
          {index > 0 && <i>{'\u2002·\u2002'}</i>}
          <bdi>{part}</bdi>
        </span>
      ))}
  </p>
);

/** Always as high as `maxLines` lines, so that the page does not move when the text arrives. */
export const TvClampedText = ({
  text,
  maxLines,
  fontSize = 16,
  lineHeight = 1.3,
  width,
}: {
  text: string | null | undefined;
  maxLines: number;
  fontSize?: number;
  lineHeight?: number;
  width?: number;
}) => (
  <p
    className={styles.clamped}
    dir="auto"
    style={{
      fontSize: tvScaled(fontSize),
      lineHeight,
      height: tvScaled(fontSize * lineHeight * maxLines),
      width: width && tvScaled(width),
      WebkitLineClamp: maxLines,
    }}
  >
    {text}
  </p>
);
