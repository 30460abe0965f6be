import versionFile from "../../../public/version.txt?raw";

/** As the file has it, with the line break at its end. */
export const CLIENT_VERSION = versionFile;
