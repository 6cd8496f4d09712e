import { NetworkImage } from '#kit/images/network_image.tsx';
import type { Profile } from '../services/profile.ts';
import styles from './profile_avatar.module.css';

const COLOURS = ['#2196f3', '#e91e63', '#9c27b0', '#4caf50', '#ff9800', '#607d8b'];

export const profileColour = ({ position }: Pick<Profile, 'position'>) =>
  COLOURS.at(position % COLOURS.length)!;

/** The profile's picture, or its initial on its colour. */
export const ProfileAvatar = ({ profile, radius }: { profile: Profile; radius: number }) => (
  <AvatarCircle
    name={profile.name}
    address={profile.avatarUrl}
    colour={profileColour(profile)}
    radius={radius}
  />
);

/** The initial also stands in for a picture that is loading or has failed. */
export const AvatarCircle = ({
  name,
  address,
  colour,
  radius,
}: {
  name: string;
  address: string | null;
  colour: string;
  radius: number;
}) => (
  <NetworkImage
    address={address}
    width={2 * radius}
    height={2 * radius}
    className={styles.avatar}
    style={{ background: address ? '#424242' : colour, fontSize: 0.8 * radius }}
    fallback={<b aria-hidden>{([...name][0] ?? '?').toUpperCase()}</b>}
  />
);
