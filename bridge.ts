import { topicFeaturesOn } from "#common/feature-flags.ts";
import { restoreStorage, type StorageContent } from "#common/storage-archive.ts";
import type { BridgeTable, TypedMember } from "./main/contract.ts";
import { connectPage } from "./main/shell/page/connect.ts";
import type { PageLink } from "./main/shell/page/link.ts";

/** The members of both bridge objects; the build inserts them from the channel table. */
declare const BRIDGE_TABLE: BridgeTable;

type Relay = BridgeTable["members"][string];

/** Fixed results of these queries while topic features are off; the main process isn't called. */
const WITHOUT_TOPICS: Record<string, unknown> = {
  getSyllabus: [],
  getSkillUniverse: [],
  getSyllabusTopicCount: 0,
};

const link = connectPage();
if (link) {
  setStorageRight(link, BRIDGE_TABLE);
  exposeBridge(link, BRIDGE_TABLE);
}

/** Restores the page's local storage from the archive if damage or a full disk has emptied it. Runs before page scripts. */
function setStorageRight(link: PageLink, { groups }: BridgeTable) {
  try {
    const { channel = "" } = groups.records?.begin ?? {};
    restoreStorage(localStorage, (...found) => link.sendSync(channel, found) as StorageContent | null);
  } catch {
    // The page continues with the storage as it is.
  }
}

function exposeBridge(link: PageLink, { members, groups, secure, typed }: BridgeTable) {
  const group = (table: Record<string, Relay>) => freeze(table, (relay) => memberOf(link, relay));
  link.expose("vazuzevu", {
    ...group(members),
    ...freeze(groups, group),
    query: freeze(typed.query, (member, name) => queryOf(link, name, member)),
    mutation: freeze(typed.mutation, (member, name) => typedCall(link, `mutation:${name}`, member)),
  });
  link.expose("vazuzevuSecure", group(secure));
}

function memberOf(link: PageLink, { kind, channel }: Relay) {
  switch (kind) {
    case "request":
      return (...args: unknown[]) => link.request(channel, args);
    case "sync":
      return (...args: unknown[]) => link.sendSync(channel, args);
    case "send":
      return (level: unknown, ...values: unknown[]) =>
        link.send(channel, [
          String(level),
          values.map((value) => (value === undefined ? "" : String(value))),
        ]);
    case "event":
      return (callback: Listener) => link.on(channel, callback);
    case "event-once":
      return (callback: Listener) => {
        const remove = link.on(channel, (...payload) => {
          remove();
          callback(...payload);
        });
        return remove;
      };
  }
}

type Listener = (...payload: unknown[]) => void;

function queryOf(link: PageLink, name: string, member: TypedMember) {
  const ask = typedCall(link, `query:${name}`, member);
  if (!Object.hasOwn(WITHOUT_TOPICS, name)) return ask;
  return async (...args: unknown[]) => (topicsOn() ? ask(...args) : structuredClone(WITHOUT_TOPICS[name]));
}

/** Sends a value for every argument of the channel: a missing one as null if the schema treats both alike. */
function typedCall(link: PageLink, channel: string, { positions, absentAsNull }: TypedMember) {
  return (...args: unknown[]) => {
    const valueAt = (at: number) => (args[at] === undefined && absentAsNull.includes(at) ? null : args[at]);
    return link.request(
      channel,
      Array.from({ length: positions }, (_, at) => valueAt(at)),
    );
  };
}

/** Read at every call, so that new flags apply at once. */
function topicsOn() {
  try {
    return topicFeaturesOn(JSON.parse(localStorage.getItem("vazuzevu_feature_flags") ?? "{}"));
  } catch {
    return false;
  }
}

function freeze<Entry, Made>(table: Record<string, Entry>, make: (entry: Entry, name: string) => Made) {
  const made = Object.entries(table).map(([name, entry]) => [name, make(entry, name)]);
  return Object.freeze(Object.fromEntries(made) as Record<string, Made>);
}
