import { byCode, type CodeOf } from "../text/codes";

/** The parties whose answer a visit can await. */
export const warrantyVisitStages = ["FLEET", "FACTORY", "CREW"] as const;
export type WarrantyVisitStage = CodeOf<typeof warrantyVisitStages>;

export const WARRANTY_VISIT_STAGE_LABELS = byCode<WarrantyVisitStage | "SERVICE", string>(
  { FLEET: "парк", FACTORY: "завод", CREW: "бригада", SERVICE: "сервис" },
  (code) => code,
);

export const WARRANTY_VISIT_LIMITS = {
  /** Of the scope of work, and of the reasons that a service gives. */
  TEXT_MIN: 5,
  TEXT_MAX: 1000,
  /** Of the fleet's and the factory's comments. */
  ANSWER_MAX: 300,
  MAX_PHOTOS: 16,
} as const;
