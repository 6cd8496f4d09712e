/*
 * Joins the explorer's seven route groups into one Hono app, mounted at the root so that no prefix
 * is added to a group's paths.
 */
import { Hono } from 'hono';
import type { SignedIn } from '../calls.ts';
import type { SportsParts } from '../sports/sports_view.ts';
import { type FeedPart, feedRoutes } from './feed_routes.ts';
import { itemRoutes } from './item_routes.ts';
import { matchingRoutes } from './matching_routes.ts';
import { moodRoutes } from './mood_routes.ts';
import { peopleRoutes } from './people_routes.ts';
import { platformRoutes } from './platform_routes.ts';
import { searchRoutes } from './search_routes.ts';
import type { ExplorerParts } from './title_view.ts';

/**
 * Hono tries handlers in the order they were registered, so where two groups match the same
 * request the one mounted earlier answers first.
 */
export const explorerRoutes = (parts: ExplorerParts & SportsParts, feedParts: readonly FeedPart[]) =>
  new Hono<SignedIn>()
    .route('/', feedRoutes(parts, feedParts))
    .route('/', itemRoutes(parts))
    .route('/', moodRoutes(parts))
    .route('/', peopleRoutes(parts))
    .route('/', platformRoutes(parts))
    .route('/', searchRoutes(parts))
    .route('/', matchingRoutes(parts));
