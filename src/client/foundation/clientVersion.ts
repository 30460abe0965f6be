import versionFile from "../../../public/version.txt?raw";

/** Includes the line break at the end of the file. */
export const CLIENT_VERSION = versionFile;
