import { readFileSync } from "node:fs";
import { parse } from "yaml";

/** One of the files of `content/world`: what others have written for the students of this server. */
export const worldFile = <Content>(name: string) =>
  parse(readFileSync(`content/world/${name}.yaml`, "utf8")) as Content;
