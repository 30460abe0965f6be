import { FairQueue, Member } from "../sharing/FairQueue";

/** What a new owner counts as having used, so that new ones do not always come first. */
const newOwnerTurns = 5000;
/** After a lot of work, an owner waits for the others until they have used as much as this. */
const maxLeadTurns = 4 * newOwnerTurns;

interface Job {
  turns: number;
  hasBegun: boolean;
  begin(): void;
}

class Owner extends Member {
  readonly jobs: Job[] = [];

  constructor(readonly name: string) {
    super();
  }
}

/**
 * Decides which job begins when a thread is free. The time is shared fairly between the owners of the
 * jobs, such as accounts and networks, so that nobody's thousand jobs delay the only one of another.
 */
export class JobQueue {
  /** Only owners whose jobs wait, so that those who come back start level with the others. */
  private readonly owners = new Map<string, Owner>();
  private readonly waiting = new FairQueue<Owner>(maxLeadTurns);
  private running = 0;

  constructor(private readonly maxRunning: number) {}

  /**
   * Resolves when it is the turn of one of the owners. The job costs this owner as much as the replay
   * of so many turns. Call `end` after the job.
   */
  begin(owners: readonly string[], turns: number): Promise<void> {
    return new Promise((begin) => {
      const job = { turns, hasBegun: false, begin };
      // Jobs without an owner share the turns of "".
      for (const name of new Set(owners.length > 0 ? owners : [""])) this.add(name, job);
      this.beginNext();
    });
  }

  end(): void {
    this.running--;
    this.beginNext();
  }

  private add(name: string, job: Job): void {
    const known = this.owners.get(name);
    const owner = known ?? new Owner(name);
    owner.jobs.push(job);
    if (known) return;
    owner.used = this.waiting.level + newOwnerTurns;
    this.owners.set(name, owner);
    this.waiting.add(owner);
  }

  private beginNext(): void {
    while (this.running < this.maxRunning) {
      const owner = this.waiting.take();
      if (!owner) return;
      const job = owner.jobs.shift();
      // The job may have begun when it was another owner's turn.
      if (job && !job.hasBegun) {
        job.hasBegun = true;
        owner.used += job.turns;
        this.running++;
        job.begin();
      }
      if (owner.jobs.length > 0) this.waiting.add(owner);
      else this.owners.delete(owner.name);
    }
  }
}
