/*
 * Worker entry point: answers jobs with the functions of search_jobs.
 */
import { answerJobs } from '#core/workers/answer_jobs.ts';
import * as jobs from './search_jobs.ts';

answerJobs(jobs);
