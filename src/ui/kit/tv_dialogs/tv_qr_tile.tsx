/*
 * Draws a text as a QR code in a single SVG path, which is computed again only when the text
 * changes. The view box is measured in modules, so the path needs no scaling of its own.
 */
import QRCode from 'qrcode';
import { useMemo } from 'react';
import { tvScaled } from '../layout/tv_scale.ts';
import styles from './tv_dialogs.module.css';

export function TvQrTile({ text, size = 200 }: { text: string; size?: number }) {
  const { count, path } = useMemo(() => draw(text), [text]);
  return (
    <div className={styles.qrTile}>
      <svg
        viewBox={`0 0 ${count} ${count}`}
        style={{ width: tvScaled(size), height: tvScaled(size) }}
        shapeRendering="crispEdges"
        role="img"
        aria-label={text}
      >
        <path d={path} />
      </svg>
    </div>
  );
}

/**
 * Adds a closed unit square for each dark module: one at row 2, column 5 becomes "M5 2h1v1h-1z".
 * Column comes first because x does. A text too long for a QR code makes the library throw.
 */
function draw(text: string) {
  const { modules } = QRCode.create(text);
  let path = '';
  for (let row = 0; row < modules.size; row++)
    for (let column = 0; column < modules.size; column++)
      if (modules.get(row, column)) path += `M${column} ${row}h1v1h-1z`;
  return { count: modules.size, path };
}
