/*
 * Keeps the clients of each company and lets users list, open and add them. Records carry the
 * owning company, which is compared with the user's own on reading and stripped before anything is
 * sent. clientOf fills the fields that a sample or a new client leaves out, so both kinds of
 * record have the same shape.
 */
import { randomUUID } from "node:crypto";
import type { z } from "zod";
import { type Client, createClientSchema, listClientsSchema } from "@/model/company/clientBodies";
import { bodyOf, notFound, queryOf } from "../http";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { CompanyKey } from "./companies";
import { assertMay } from "./requestRules";

/** A client as the server keeps it. */
export interface ClientRecord extends Client {
  /** Whose client it is. */
  company: CompanyKey;
}

/**
 * The id and name have no sensible default and must be given; the rest may be missing.
 */
type Given = Pick<Client, "id" | "name"> & Partial<Client>;

/**
 * The order of the spread decides who wins: given values replace the defaults, and the company
 * comes last, so nothing in the given data can change the owner. A field given as undefined would
 * still replace its default.
 */
const clientOf = (company: CompanyKey, client: Given): ClientRecord => ({
  kind: "LEGAL",
  inn: null,
  kpp: null,
  address: null,
  ogrn: null,
  bankName: null,
  bik: null,
  bankAccount: null,
  corrAccount: null,
  contactName: null,
  phone: null,
  email: null,
  laborRate: null,
  isActive: true,
  kalvorJoinedAt: null,
  priorityDisabledAt: null,
  priorityInviteExpiresAt: null,
  ...client,
  company,
});

const sample = (): ClientRecord[] => [
  clientOf("service", {
    id: sampleId("client", 1),
    name: "ООО «Нерудпром Север»",
    inn: "6900000011",
    contactName: "Панин Юрий Борисович",
    phone: "+7 900 555-02-01",
    address: "Тверь, Промышленный проезд, 4",
  }),
  clientOf("service", {
    id: sampleId("client", 2),
    name: "АО «Мостоотряд-9»",
    contactName: "Галкина Инна Павловна",
    phone: "+7 900 555-02-02",
    kalvorJoinedAt: "2026-03-02T09:00:00.000Z",
    address: "Клин, Заводская ул., 17",
    priorityInvitationStatus: "CONNECTED",
  }),
  clientOf("solo", {
    id: sampleId("client", 3),
    name: "КФХ «Заречье»",
    contactName: "Сычёв Антон Маркович",
    phone: "+7 900 555-02-03",
  }),
];

function isInvitedAs(
  { priorityInvitationStatus: state, priorityInviteExpiresAt: until }: Client,
  wanted: z.infer<typeof listClientsSchema>["priorityInvite"] = "ALL",
): boolean {
  if (wanted === "ALL") return true;
  if (wanted === "NEEDS_ATTENTION") return state === "EXPIRED" || state === "DISABLED";
  // A client without an expiry date is never expiring. An invitation with 47 hours left counts,
  // one with 49 hours doesn't.
  if (wanted === "EXPIRING") return !!until && Date.parse(until) - Date.now() < 48 * 3_600_000;
  return state === wanted;
}

export const clients = subsystem(sample, (routes, world) => {
  // Takes the owner out of the record. The list keeps the invitation status, while the answers for
  // a single client go through the next function and lose it as well.
  const listed = ({ company: _, ...client }: ClientRecord): Client => client;
  const shown = ({ priorityInvitationStatus: _, ...client }: ClientRecord): Client => listed(client);

  routes.get("/clients", (c) => {
    const { search = "", priorityInvite, page, pageSize } = queryOf(c, listClientsSchema);
    // A missing phone or tax number gives undefined and simply doesn't match.
    const isFound = ({ name, phone, inn }: Client) =>
      [name, phone, inn].some((text) => text?.toLowerCase().includes(search.toLowerCase()));
    const found = world.clients.filter(
      (client) =>
        client.company === c.var.user.company &&
        client.isActive &&
        (!search || isFound(client)) &&
        isInvitedAs(client, priorityInvite),
    );
    // Pages count from 1: page 2 with a size of 20 takes items 20 to 39. The total is that of all
    // matches, not of the page.
    const items = found.slice((page - 1) * pageSize, page * pageSize).map(listed);
    return c.json({ items, total: found.length });
  });

  routes.get("/clients/:id{[0-9a-f-]+}", (c) => {
    const client = world.clients.find(({ id }) => id === c.req.param("id"));
    // An unknown id and another company's client end in the same answer, because the company of a
    // missing client is undefined. Inactive clients, which the list hides, can still be opened
    // here.
    if (client?.company !== c.var.user.company) throw notFound("Клиент не найден");
    return c.json(shown(client));
  });

  routes.post("/clients", async (c) => {
    const body = await bodyOf(c, createClientSchema);
    assertMay(c.var.user, "client:write");
    // The id is set after the body is spread, so it is the new one whatever the body holds.
    const client = clientOf(c.var.user.company, { ...body, id: randomUUID() } as Given);
    world.clients.push(client);
    return c.json(shown(client), 201);
  });
});
