/** The packages of `tools/art` are only installed when pictures are made. */
declare module "svgo" {
  export type Config = object;
  export function optimize(picture: string, config: Config): { data: string };
}
