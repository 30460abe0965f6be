import { FairQueue, Member } from "../sharing/FairQueue";

/** How much a new owner counts as having used, so that new owners do not always come first. */
const newOwnerTurns = 5000;
/** After long jobs, an owner waits only until the others have used this much more. */
const maxLeadTurns = 2 * newOwnerTurns;

interface Job {
  /** How many turns of a match can be replayed in the time that the job takes. */
  turns: number;
  /** Called with the owner for whom the job begins. */
  begin(owner: Owner): void;
  hasBegun: boolean;
}

class Owner extends Member {
  readonly queued: Job[] = [];
  running = 0;
  private isLatestNext = true;

  constructor(readonly name: string) {
    super();
  }

  /**
   * Takes the latest and the oldest job in turn. So a job neither waits for hundreds that a neighbour
   * has added before, nor for ever while the neighbour keeps adding more.
   */
  takeNext(): Job | undefined {
    const job = this.isLatestNext ? this.queued.pop() : this.queued.shift();
    this.isLatestNext = !this.isLatestNext;
    return job;
  }
}

/**
 * Decides which job runs next when a thread is free. The time is shared fairly between the owners
 * of the jobs, such as accounts and networks, so that an owner with a thousand jobs does not delay
 * the only job of another owner.
 */
export class JobQueue {
  /** Only owners with jobs. An owner who comes back later counts as new. */
  private readonly owners = new Map<string, Owner>();
  private readonly waiting = new FairQueue<Owner>(maxLeadTurns);

  constructor(private freeThreads: number) {}

  /**
   * Runs the job as soon as one of its owners comes first in the queue. Only this owner counts as
   * having used the `turns` of the job.
   */
  async run<Result>(
    owners: readonly string[],
    turns: number,
    job: () => Promise<Result>,
  ): Promise<Result> {
    const owner = await new Promise<Owner>((begin) => {
      const entry = { turns, begin, hasBegun: false };
      // All jobs without an owner belong to one owner with the name "".
      for (const name of new Set(owners.length > 0 ? owners : [""])) this.add(name, entry);
      this.beginNext();
    });
    try {
      return await job();
    } finally {
      owner.running--;
      this.freeThreads++;
      this.forgetIfIdle(owner);
      this.beginNext();
    }
  }

  private add(name: string, job: Job): void {
    let owner = this.owners.get(name);
    if (!owner) {
      owner = new Owner(name);
      owner.used = this.waiting.level + newOwnerTurns;
      this.owners.set(name, owner);
    }
    owner.queued.push(job);
    if (owner.queued.length === 1) this.waiting.add(owner);
  }

  private beginNext(): void {
    // The last thread is for owners without a running job, since some jobs take minutes.
    const mayBegin = ({ running }: Owner) => running === 0 || this.freeThreads > 1;
    while (this.freeThreads > 0) {
      const owner = this.waiting.take(mayBegin);
      if (!owner) return;
      const job = owner.takeNext();
      // The job may already have begun for another of its owners.
      if (job && !job.hasBegun) {
        job.hasBegun = true;
        owner.used += job.turns;
        owner.running++;
        this.freeThreads--;
        job.begin(owner);
      }
      if (owner.queued.length > 0) this.waiting.add(owner);
      else this.forgetIfIdle(owner);
    }
  }

  private forgetIfIdle(owner: Owner): void {
    if (owner.running === 0 && owner.queued.length === 0) this.owners.delete(owner.name);
  }
}
