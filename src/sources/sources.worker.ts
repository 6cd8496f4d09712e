/*
 * Answers, inside a worker, the jobs that source_jobs.ts exports.
 */
import { answerJobs } from '#core/workers/answer_jobs.ts';
import * as jobs from './source_jobs.ts';

answerJobs(jobs);
