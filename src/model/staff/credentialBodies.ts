/*
 * Parses what is sent about credentials, permits and brands. Fields are cleaned first, and the
 * rules across fields then see the cleaned values, so a blank title counts as missing. The
 * company's form and the engineer's own extend one base, but only the company's takes a user and
 * checks him against the kind.
 */
import { z } from "zod";
import { BRANDS } from "../equipment/brands";
import { clearable, clearableText, idSchema, instantSchema } from "../server/bodyFields";
import { normalizeTags } from "../text/tags";
import {
  COMPANY_CREDENTIAL_KINDS,
  CREDENTIAL_KINDS,
  type CredentialKind,
  ENGINEER_CREDENTIAL_KINDS,
  isVerifiedKind,
} from "./credentials";
import { permitTitlesSchema } from "./permits";

/**
 * Text that is blank, null or left out ends as null, so the rules below have one empty value to
 * test.
 */
const text = (max: number) => clearableText(max, `Не больше ${max} знаков`).nullable().default(null);

const credential = z.object({
  /** The attestation that this one renews. */
  renewalOfId: idSchema.optional(),
  kind: z.enum(CREDENTIAL_KINDS, "Выберите вид"),
  brand: text(60).transform((brand) => (brand && normalizeTags([brand], BRANDS)[0]) || null),
  title: text(200),
  number: text(100),
  validUntil: clearable(z.iso.date("Дата в формате ГГГГ-ММ-ДД")).default(null),
});

interface Named {
  kind: CredentialKind;
  brand: string | null;
  title: string | null;
}

/**
 * Only the name that the kind calls for is checked; a permit may carry a brand as well, and it is
 * kept.
 */
function nameIssues({ kind, brand, title }: Named) {
  if (isVerifiedKind(kind)) return brand ? [] : [{ path: ["brand"], message: "Укажите марку" }];
  return title ? [] : [{ path: ["title"], message: "Укажите, какой допуск" }];
}

/**
 * Passes when exactly one holds: the kind is a company's, or a user is given. DEALER without a
 * user compares true with true and passes; PERMIT without one compares false with true and is
 * refused.
 */
function holderIssues({ kind, userId }: { kind: CredentialKind; userId: string | null }) {
  const isCompanys = COMPANY_CREDENTIAL_KINDS.some((known) => known === kind);
  if (isCompanys === !userId) return [];
  return [
    { path: ["userId"], message: isCompanys ? "Статус организации — без инженера" : "Укажите инженера" },
  ];
}

/** A credential that the company records: its own status, or one of an engineer's. */
export const credentialSchema = credential
  .extend({ userId: clearable(idSchema).default(null) })
  .superRefine((body, context) => {
    // Both lists are reported together: a PERMIT with neither title nor user gets two messages at
    // once.
    for (const issue of [...nameIssues(body), ...holderIssues(body)])
      context.addIssue({ code: "custom", ...issue });
  });
/**
 * The type of the parsed body, where emptied fields are already null.
 */
export type CredentialInput = z.infer<typeof credentialSchema>;

/** A credential that an engineer records for himself. */
export const myCredentialSchema = credential
  .extend({ kind: z.enum(ENGINEER_CREDENTIAL_KINDS, "Аттестация или допуск") })
  .superRefine((body, context) => {
    // There is no holder to check here: the base names no `userId`, so one that is sent gets
    // dropped.
    for (const issue of nameIssues(body)) context.addIssue({ code: "custom", ...issue });
  });

/** The permits that a request asks for. */
export const assignPermitRequirementsSchema = z.object({ permits: permitTitlesSchema });

export const assignSuggestionsQuerySchema = z.object({ plannedAt: instantSchema.optional() });

// The platform's server applies the rest; the app sends none of it.

export const rejectCredentialSchema = z.object({
  reason: z.string("Укажите причину").trim().min(5, "Укажите причину — от 5 знаков").max(1000),
});

export const credentialQueueSchema = z.object({
  status: z.enum(["PENDING", "CONFIRMED", "REJECTED"]).default("PENDING"),
});

/** The brands whose credentials a maker checks. */
export const manufacturerBrandsSchema = z.object({
  brands: z
    .array(z.string().trim().min(1).max(60))
    .max(20, "Не больше 20 марок")
    .transform((brands) => normalizeTags(brands, BRANDS)),
});
