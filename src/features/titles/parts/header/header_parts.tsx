import { type ReactNode, useEffect, useState } from 'react';
import { DetailHeaderView, type HeroPart } from '#kit/images/detail_header_view.tsx';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { TitleLogo } from '#kit/images/title_logo.tsx';
import { useNetworkImage } from '#kit/images/use_network_image.ts';
import { useKit } from '#kit/kit_services.ts';
import { backdropBox, POSTER_CARD_BOX } from './header_image_boxes.ts';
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

/** Fills its parent with the first backdrop that loads as a landscape picture, over a blurred poster. */
export function DetailBackdrop({ header }: { header: DetailHeader }) {
  const { isTvDevice } = useKit().device;
  const { gallery, placeholderPosterUrl, markBackdropsFailed } = header;
  const [failed, setFailed] = useState<readonly string[]>([]);
  const current = gallery?.backdropUrls.find((url) => !failed.includes(url));
  const haveAllFailed = !current && failed.length > 0;
  useEffect(() => {
    if (haveAllFailed) markBackdropsFailed();
  }, [haveAllFailed, markBackdropsFailed]);
  return (
    <div className={styles.backdrop}>
      {!isTvDevice && (
        <NetworkImage
          address={placeholderPosterUrl}
          {...POSTER_CARD_BOX}
          className={styles.blurred}
          style={{ width: '100%', height: '100%' }}
        />
      )}
      <HeaderSlot header={header} part="backdrop">
        {current && (
          <DetailBackdropImage key={current} url={current} onFailed={() => setFailed([...failed, current])} />
        )}
      </HeaderSlot>
    </div>
  );
}

function DetailBackdropImage({ url, onFailed }: { url: string; onFailed: () => void }) {
  const { device } = useKit();
  const [box] = useState(() => backdropBox(device));
  const { place, fadesIn } = useNetworkImage(url, box);
  useEffect(() => {
    if (place === null) onFailed();
  });
  if (!place) return null;
  return (
    <img
      className={`${styles.picture} ${fadesIn ? styles.fading : ''}`}
      src={place}
      alt=""
      draggable={false}
      onLoad={({ currentTarget: image }) => image.naturalWidth < image.naturalHeight && onFailed()}
    />
  );
}
