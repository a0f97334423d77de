/*
 * Describes the bodies for creating, changing and listing a company's clients. One base object
 * holds the rules for single fields; creation adds null defaults and checks across fields, while
 * the update makes each field optional. The type of a returned client is derived from the same
 * base, so a field added there reaches all of them except the list query.
 */
import { z } from "zod";
import { PRIORITY_INVITATIONS, type PriorityInvitation } from "../exchange/exchange";
import {
  clearable,
  clearablePhone,
  clearableText,
  digitsText,
  emailText,
  fromText,
  isActiveQuery,
} from "../server/bodyFields";
import { LIMITS } from "../server/limits";
import { CLIENT_KINDS } from "./companies";
import { clientRequisitesIssues } from "./requisites";

const client = z.object({
  kind: z.enum(CLIENT_KINDS),
  name: z.string().trim().min(2, "Укажите название или ФИО клиента").max(200),
  inn: clearableText(12).nullable(),
  kpp: clearableText(9).nullable(),
  address: clearableText(500).nullable(),
  ogrn: digitsText(15).nullish(),
  bankName: clearableText(200).nullable(),
  bik: digitsText(9).nullish(),
  bankAccount: digitsText(20).nullish(),
  corrAccount: digitsText(20).nullish(),
  contactName: clearableText(200).nullable(),
  phone: clearablePhone(30).nullable(),
  email: clearable(emailText("Некорректный адрес электронной почты")).optional(),
  /** The client's own, in roubles per hour; none: the company's. */
  laborRate: fromText(z.number().min(0, "Ставка не может быть отрицательной").max(1_000_000)).nullish(),
});
/**
 * Taken out so that only creation gives them defaults. Defaults in the base would also fill fields
 * missing from an update, and a change of the phone would clear the address.
 */
const { inn, kpp, address, bankName, contactName, phone } = client.shape;

export const createClientSchema = client
  .extend({
    inn: inn.default(null),
    kpp: kpp.default(null),
    address: address.default(null),
    bankName: bankName.default(null),
    contactName: contactName.default(null),
    phone: phone.default(null),
  })
  .superRefine((body, context) => {
    // These rules need several fields at once: the kind decides whether `inn` is required, and an
    // account number is checked against `bik`. The path puts each message at its own field.
    for (const { field, message } of clientRequisitesIssues(body)) {
      context.addIssue({ code: "custom", path: [field], message });
    }
  });

/**
 * `isActive` is added before `partial()`, so it is optional too. An absent field means no change,
 * null clears the field where it is allowed.
 */
export const updateClientSchema = client.extend({ isActive: z.boolean() }).partial();

/**
 * Without a page size the list takes the largest one; a bigger number is refused, not cut down.
 */
export const listClientsSchema = z.object({
  priorityInvite: z.enum(["ALL", "EXPIRING", "NEEDS_ATTENTION", ...PRIORITY_INVITATIONS]).optional(),
  search: z.string().trim().max(200).optional(),
  isActive: isActiveQuery.optional(),
  page: fromText(z.int().min(1)).default(1),
  pageSize: fromText(z.int().min(1).max(LIMITS.MAX_PAGE_SIZE)).default(LIMITS.MAX_PAGE_SIZE),
});

/** The client as the server returns it. */
export type Client = Required<z.infer<typeof client>> & {
  id: string;
  /**
   * A body for a new client has no such field; only an update can set it.
   */
  isActive: boolean;
  /** When the client confirmed the link with the company. */
  kalvorJoinedAt: string | null;
  /** When the client turned the priority off. */
  priorityDisabledAt: string | null;
  /** When a pending invitation lapses. */
  priorityInviteExpiresAt: string | null;
  /** In lists only. */
  priorityInvitationStatus?: PriorityInvitation | null;
};
