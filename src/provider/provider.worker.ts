import { answerJobs } from '#core/workers/answer_jobs.ts';
import * as jobs from './provider_jobs.ts';

answerJobs(jobs);
