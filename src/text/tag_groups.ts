const TAG =
  /^(imax|dolby|vision|dv|uhd|4k|2160p?|fhd|1080p?|hd|720p?|sd|hdr|hdr10\+?|3d|multi|vf|vff|vfq|vfi|vost|vostfr|truefrench|subfrench|french|fr|en|atmos|remux|10bit|hevc|h265|x265|h264|x264)$/i;

/** Whether a "[group]" or, with `isPipeGroup`, a "| group |" is part of the title and no tag. */
export function keepTagGroup(group: string, isAtStart: boolean, isPipeGroup: boolean) {
  const words = group.split(/[\s,;/+]+/).filter(Boolean);
  if (words.length === 0 || words.some((word) => TAG.test(word))) return false;
  if (isPipeGroup) return /^\s/.test(group) && /\s$/.test(group);
  return isAtStart && !/[,+]/.test(group) && !/^[a-z]{2}$/i.test(group.trim());
}
