import { z } from "zod";
import { instant, uuid } from "../server/fields";
import { type CodeOf, codes } from "../text/codes";

const kinds = codes({ ESTIMATE: "Смета", ADDITION: "Допработы", PARTS: "Запчасти", ACT: "Приёмка работ" });
/** What a pending decision is about. */
const APPROVAL_KINDS = kinds.codes;
export const APPROVAL_LABELS = kinds.labels;
export const APPROVAL_CHOICES = kinds.choices;
export type ApprovalKind = CodeOf<typeof APPROVAL_KINDS>;
export const approvalKindSchema = z.enum(APPROVAL_KINDS);

/** By when a decision is taken, and who takes it meanwhile. */
export const approvalScheduleSchema = z.strictObject({
  /** Since when it has been waiting. */
  sourceAt: instant,
  deadline: z.iso.date().nullable(),
  delegate: z
    .strictObject({ id: uuid, from: z.iso.date(), through: z.iso.date() })
    .refine(({ from, through }) => from <= through, {
      path: ["through"],
      message: "Дата окончания должна быть не раньше начала",
    })
    .nullable(),
});
export type ApprovalScheduleInput = z.infer<typeof approvalScheduleSchema>;
