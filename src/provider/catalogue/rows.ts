/**
 * The rows that are grouped into films, series and channels, in the shape that Xtream servers send. A real
 * server's values can have any type; the portal and M3U readers produce exactly these.
 */
export type FilmRow = {
  stream_id: number;
  name: string;
  stream_icon?: string | null;
  backdrop_path?: readonly string[];
  category_id?: string | null;
  /** All of them, when there are several. */
  category_ids?: readonly string[];
  rating?: number | string | null;
  rating_5based?: number | string | null;
  added?: string | null;
  is_adult?: boolean;
  /** Without a dot; "mp4" when absent. */
  container_extension?: string | null;
  tmdb_id?: number | string | null;
};

export type SeriesRow = {
  series_id: number;
  name: string;
  cover?: string | null;
  backdrop_path?: readonly string[];
  category_id?: string | null;
  category_ids?: readonly string[];
  plot?: string | null;
  cast?: string | null;
  director?: string | null;
  genre?: string | null;
  releaseDate?: string | null;
  rating?: number | string | null;
  rating_5based?: number | string | null;
  last_modified?: string | null;
  episode_run_time?: string | null;
  tmdb_id?: number | string | null;
};

export type LiveRow = {
  stream_id: number;
  name: string;
  stream_icon?: string | null;
  category_id?: string | null;
  category_ids?: readonly string[];
  epg_channel_id?: string | null;
  is_adult?: boolean;
  /** 1 when past programmes can be replayed. */
  tv_archive?: number;
};

export type CategoryRow = {
  category_id: string;
  category_name: string;
};
