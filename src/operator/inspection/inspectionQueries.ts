/*
 * Describes the query for one machine's inspections and words the caption that names an inspection
 * by its time and operator.
 */
import { at } from "@/core/at";
import { read } from "@/core/read";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import type { PreShiftInspection } from "./inspectionRules";

/** The newest first. */
export const inspections = (equipmentId: string) =>
  read<PreShiftInspection[]>(
    ["equipment", "inspections", equipmentId],
    at("equipment", equipmentId, "inspections"),
  );

/**
 * An inspection without an operator's name says «машинист» instead.
 */
export const inspectionHead = ({ createdAt, operator }: PreShiftInspection): string =>
  dots(formatDateTime(createdAt), operator ?? "машинист");
