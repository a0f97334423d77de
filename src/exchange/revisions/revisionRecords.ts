import { z } from "zod";
import { actRevisionRow } from "@/model/requests/actParts";
import { dayForm, instant, uuid } from "@/model/server/fields";
import { ACT_REVISION_STATUSES } from "./revisionStatuses";

const roubles = z.number();
const line = z.object({ label: z.string(), before: roubles, after: roubles });

/** A correction of a deal's issued act, which its customer approves or refuses. */
export const actRevisionDtoSchema = z.object({
  id: uuid,
  seq: z.int(),
  status: z.enum(ACT_REVISION_STATUSES),
  beforeTotal: roubles,
  afterTotal: roubles,
  reason: z.string(),
  /** The customer is asked to answer by then. */
  dueOn: dayForm.nullable(),
  remindedAt: instant.nullable(),
  lines: z.array(line.extend({ key: z.string().optional() })),
  /** Agreed positions that have changed since the revision was sent. */
  changedSources: z.array(line.extend({ key: z.string() })).optional(),
  decisionNote: z.string().nullable(),
  /** Below the API's root. */
  pdfUrl: z.string(),
});
export type ActRevision = z.infer<typeof actRevisionDtoSchema>;

/** What a new revision starts from. */
export const actRevisionBasisSchema = z.object({
  rows: z.array(actRevisionRow),
  /** Positions agreed anew since the act was issued. */
  sourceChanges: z.array(actRevisionRow),
  /** Names the state of the agreed positions. */
  sourceVersion: z.string().regex(/^[0-9a-f]{64}$/),
  /** Goes back unchanged with the proposal. */
  revisionId: uuid.nullable(),
});
export type ActRevisionBasis = z.infer<typeof actRevisionBasisSchema>;
