import { availableParallelism } from "node:os";
import { buildMaps } from "../maps/buildMaps";

/** The other cores remain for the matches that are being played. */
const maxAtOnce = Math.max(1, Math.floor(availableParallelism() / 2));

interface Build {
  directory: string;
  done: Promise<void>;
  begin(): void;
}

/** Builds the files of a map when they are first requested. */
export class MapsOnDemand {
  private readonly builds = new Map<string, Build>();
  private readonly waiting: Build[] = [];
  private running = 0;

  /** Resolves when the files exist. All requests for a map wait for the same build. */
  async prepare(directory: string, file: string): Promise<void> {
    const build = this.builds.get(directory) ?? this.addBuild(directory);
    // The map of a match is built before those whose thumbnails alone are requested.
    const place = file === "thumbnail.webp" ? -1 : this.waiting.indexOf(build);
    if (place > 0) this.waiting.unshift(...this.waiting.splice(place, 1));
    this.beginNext();
    await build.done;
  }

  private addBuild(directory: string): Build {
    let begin = () => {};
    const started = new Promise<void>((resolve) => {
      begin = resolve;
    });
    const build = { directory, begin, done: started.then(() => this.build(directory)) };
    this.builds.set(directory, build);
    this.waiting.push(build);
    return build;
  }

  private async build(directory: string): Promise<void> {
    try {
      await buildMaps([directory]);
    } catch (error) {
      // The next request tries again.
      this.builds.delete(directory);
      throw error;
    } finally {
      this.running--;
      this.beginNext();
    }
  }

  private beginNext(): void {
    while (this.running < maxAtOnce && this.waiting.length > 0) {
      this.running++;
      this.waiting.shift()?.begin();
    }
  }
}
