const mediaDetail = {
  officialTrailer: 'Official trailer',
} as const;
export default mediaDetail;

declare module 'i18next' {
  interface Texts {
    mediaDetail: typeof mediaDetail;
  }
}
