/*
 * Offers the functions of `build_jobs.ts` as jobs in a worker.
 */
import { answerJobs } from '#core/workers/answer_jobs.ts';
import * as jobs from './build_jobs.ts';

answerJobs(jobs);
