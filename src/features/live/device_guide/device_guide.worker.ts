import { answerJobs } from '#core/workers/answer_jobs.ts';
import * as jobs from './device_guide_jobs.ts';

answerJobs(jobs);
