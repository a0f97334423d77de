/*
 * Words the reports on postponed steps and builds the link to a step's history. Titles and
 * summaries take a whole group or step, while the texts for a single change share `moved` for the
 * old and new time. Null categories are handled in two ways, as the two reports differ.
 */
import type { Href } from "expo-router";
import { FLEET_DELAY_REASONS } from "@/model/fleet/fleetCodes";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { branchLabel } from "../branches";
import { fleetDeadlineShiftText } from "../fleetTimes";
import type { DeadlineShiftReasonGroup, DeadlineShiftRow, StepSubject } from "./indicatorRecords";

/**
 * Here a null category gets words of its own, because it names the whole group; the last number
 * counts its changes.
 */
export const reasonGroupTitle = ({ branchName, category, entries }: DeadlineShiftReasonGroup): string =>
  `${branchLabel(branchName)} · ${category ? FLEET_DELAY_REASONS.labels[category] : "Без категории"} · ${entries.length}`;

const moved = ({ from, to }: { from: string; to: string }) =>
  `${formatDateTime(from)} → ${formatDateTime(to)}`;

export const reasonEntryText = (entry: DeadlineShiftReasonGroup["entries"][number]): string =>
  dots(moved(entry), entry.reason);

export const shiftTitle = ({ number, branchName }: DeadlineShiftRow): string =>
  `${number} · ${branchLabel(branchName)}`;

export const shiftSummary = ({ changes, shiftHours }: DeadlineShiftRow): string =>
  `Переносов ${changes.length} · ${fleetDeadlineShiftText(shiftHours)}`;

/**
 * A missing category is passed on as null and gets no words here, unlike in the group title.
 */
export const shiftChangeText = (change: DeadlineShiftRow["changes"][number]): string =>
  dots(
    moved(change),
    change.reasonCategory && FLEET_DELAY_REASONS.labels[change.reasonCategory],
    change.reason,
  );

/** What became of the steps of a request, or of a machine that has none. */
export const stepHistory = ({ requestId, equipmentId }: StepSubject) =>
  ({
    pathname: "/fleet-task-history",
    params: requestId ? { requestId } : { equipmentId },
  }) satisfies Href;
