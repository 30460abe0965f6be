import { FairQueue, Member } from "../sharing/FairQueue";

/** What a new owner counts as having used, so that new ones do not always come first. */
const newOwnerTurns = 5000;
/** After a lot of work, an owner waits for the others until they have used as much as this. */
const maxLeadTurns = 2 * newOwnerTurns;

interface Job {
  turns: number;
  /** Called when it is the turn of one of the owners. */
  begin(owner: Owner): void;
  hasBegun: boolean;
}

class Owner extends Member {
  readonly waiting: Job[] = [];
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
    const job = this.isLatestNext ? this.waiting.pop() : this.waiting.shift();
    this.isLatestNext = !this.isLatestNext;
    return job;
  }
}

/**
 * Decides which job runs next when a thread is free. The time is shared fairly between the owners of
 * the jobs, such as accounts and networks, so that nobody's thousand jobs delay the only one of
 * another.
 */
export class JobQueue {
  /** Only owners with jobs, so that those who come back start level with the others. */
  private readonly owners = new Map<string, Owner>();
  private readonly waiting = new FairQueue<Owner>(maxLeadTurns);

  constructor(private freeThreads: number) {}

  /**
   * Runs the job when it is the turn of one of its owners, whom it costs as much as the replay of so
   * many turns.
   */
  async run<Result>(
    owners: readonly string[],
    turns: number,
    job: () => Promise<Result>,
  ): Promise<Result> {
    const owner = await new Promise<Owner>((begin) => {
      const waiting = { turns, begin, hasBegun: false };
      // Jobs without an owner share the turns of "".
      for (const name of new Set(owners.length > 0 ? owners : [""])) this.add(name, waiting);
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
    owner.waiting.push(job);
    if (owner.waiting.length === 1) this.waiting.add(owner);
  }

  private beginNext(): void {
    // The last thread is for owners without a running job, since some jobs take minutes.
    const mayBegin = ({ running }: Owner) => running === 0 || this.freeThreads > 1;
    while (this.freeThreads > 0) {
      const owner = this.waiting.take(mayBegin);
      if (!owner) return;
      const job = owner.takeNext();
      // The job may have begun when it was another owner's turn.
      if (job && !job.hasBegun) {
        job.hasBegun = true;
        owner.used += job.turns;
        owner.running++;
        this.freeThreads--;
        job.begin(owner);
      }
      if (owner.waiting.length > 0) this.waiting.add(owner);
      else this.forgetIfIdle(owner);
    }
  }

  private forgetIfIdle(owner: Owner): void {
    if (owner.running === 0 && owner.waiting.length === 0) this.owners.delete(owner.name);
  }
}
