import { type ReactNode, useState } from 'react';
import { DetailHeaderView, type HeroPart } from '#kit/images/detail_header_view.tsx';
import { TitleLogo } from '#kit/images/title_logo.tsx';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useKit } from '#kit/kit_services.ts';
import { backdropSize } from './header_image_boxes.ts';
import styles from './header_parts.module.css';
import type { DetailHeader } from './use_detail_header.ts';

/** Holds its content back until the header is ready, and then reveals it in turn. */
export const HeaderSlot = ({
  header,
  ...slot
}: {
  header: DetailHeader;
  part: HeroPart;
  staggerIndex?: number;
  children: ReactNode;
}) => (
  <DetailHeaderView
    ready={header.ready}
    imagesSettled={header.imagesSettled}
    revealInstantly={header.revealInstantly}
    {...slot}
  />
);

/** The name is there from the first frame. The logo takes its place once it has loaded. */
export const DetailTitle = ({
  header,
  title,
  className,
  ...limits
}: {
  header: DetailHeader;
  title: string;
  maxHeight: number;
  maxWidth: number;
  className?: string | undefined;
}) => (
  <TitleLogo
    logoAddress={header.logoUrl}
    {...limits}
    fallback={
      <h1 className={`${styles.title} ${className ?? ''}`} dir="auto">
        {title}
      </h1>
    }
  />
);

/** Fills its parent with the title's wide picture, or else with the colours of its poster or its name. */
export function DetailBackdrop({ header }: { header: DetailHeader }) {
  const { device } = useKit();
  const [size] = useState(() => backdropSize(device));
  const filling = { ...size, style: { width: '100%', height: '100%' } };
  const { look, picture } = header;
  return (
    <div className={styles.backdrop}>
      {(!device.isTvDevice || picture.kind === 'whole') && (
        <TitlePicture title={{ ...look, backdropUrl: null }} frame="ground" {...filling} />
      )}
      <HeaderSlot header={header} part="backdrop">
        {picture.kind === 'filling' && <TitlePicture title={look} frame="ground" {...filling} />}
      </HeaderSlot>
    </div>
  );
}
