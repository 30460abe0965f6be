import type english from "../../../../public/lang/en.json";

type KeysOf<Table> = {
  [Name in keyof Table & string]: Table[Name] extends string
    ? Name
    : `${Name}.${KeysOf<Table[Name]>}`;
}[keyof Table & string];

/** The dotted key of a text, such as `main.title` or `chat.cat.attack`. */
export type TextKey = KeysOf<typeof english>;

/** The possible parts between `Start` and `End` of a text key, for code that composes keys. */
export type TextKeyPart<
  Start extends string,
  End extends string = "",
  Key = TextKey,
> = Key extends `${Start}${infer Part}${End}` ? Part : never;
