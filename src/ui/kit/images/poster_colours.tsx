import { NetworkImage } from './network_image.tsx';

/** Fills a wide place with the colours of a poster, which would be cut through its title there. */
export const PosterColours = ({
  address,
  className,
}: {
  address: string;
  className?: string | undefined;
}) => (
  // So small a copy is soft when it is enlarged, which costs less than a blur.
  <NetworkImage
    address={address}
    width={16}
    height={9}
    className={className}
    style={{ width: '100%', height: '100%' }}
    gapless
  />
);
