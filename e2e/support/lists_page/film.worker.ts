import { answerJobs } from '#core/workers/answer_jobs.ts';
import * as jobs from './film_jobs.ts';

answerJobs(jobs);
