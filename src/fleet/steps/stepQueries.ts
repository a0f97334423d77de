/*
 * Builds the server reads behind the steps: who can be given an event, the signed-in user's own
 * steps, and the history of a request or a machine. The arguments are part of the cache keys, so
 * two events or two targets don't share an entry.
 */
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { FleetAttentionItem } from "../attentionRules";
import type { FleetTaskAssignee } from "./stepForm";
import type { FleetMyTask, FleetTaskHistoryEntry } from "./stepRecords";

/** What names an event. */
export type EventKey = Pick<FleetAttentionItem, "kind" | "sourceId">;

/**
 * Curried to serve as a predicate for a list; a sourceId counts only together with its kind.
 */
export const isEvent = (event: EventKey) => (other: EventKey) =>
  other.kind === event.kind && other.sourceId === event.sourceId;

/** Who can be given the next step of an event. */
export const eventStaff = ({ kind, sourceId }: EventKey) =>
  read<FleetTaskAssignee[]>(
    ["fleet", "attention-staff", kind, sourceId],
    at("fleet", "attention", kind, sourceId, "assignees"),
  );

/** The signed-in user's own next steps. */
export const myTasks = () =>
  read<FleetMyTask[]>(["fleet", "my-tasks"], at("fleet", "my-tasks"), { refetchInterval: 60_000 });

export type HistoryTarget = { requestId: string } | { equipmentId: string };

export const taskHistory = (target: HistoryTarget) =>
  read<FleetTaskHistoryEntry[]>(["fleet", "task-history", target], at("fleet", "attention", "history"), {
    query: target,
  });
