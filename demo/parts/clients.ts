/*
 * Keeps the clients of the demo companies in the world and answers the calls that list, read and
 * create them. Each call sees only the clients of the signed-in user's company. A created client
 * is added to the same array, so the next list already shows it, and it lasts as long as that
 * world.
 */
import { randomUUID } from "node:crypto";
import { type Client, createClientSchema, listClientsSchema } from "@/model/company/clientBodies";
import { bodyOf, notFound, queryOf } from "../http";
import { part } from "../part";
import { sampleId } from "../sampleId";
import type { CompanyKey } from "./companies";
import { assertMay } from "./requestRules";

/** A client as the server keeps it. */
export interface ClientRecord extends Client {
  /** Whose client it is. */
  company: CompanyKey;
}

type Given = Pick<Client, "id" | "name"> & Partial<Client>;

/**
 * The order of the spreads decides: the client's values replace the defaults, and the company
 * comes last, so nothing in the client can change the owner. A key present with undefined also
 * replaces its default.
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
  }),
  clientOf("solo", {
    id: sampleId("client", 3),
    name: "КФХ «Заречье»",
    contactName: "Сычёв Антон Маркович",
    phone: "+7 900 555-02-03",
  }),
];

export const clients = part(sample, (routes, world) => {
  // The owner is for the server's own filtering and is left out of answers.
  const shown = ({ company: _, ...client }: ClientRecord): Client => client;

  routes.get("/clients", (c) => {
    const { search = "", page, pageSize } = queryOf(c, listClientsSchema);
    const found = world.clients.filter(
      ({ company, isActive, name }) =>
        company === c.var.user.company && isActive && name.toLowerCase().includes(search.toLowerCase()),
    );
    // Pages count from 1: page 2 with a size of 20 takes items 20 to 39. The total is that of all
    // matches, and a page past the end is empty.
    const items = found.slice((page - 1) * pageSize, page * pageSize).map(shown);
    return c.json({ items, total: found.length, page, pageSize });
  });

  // The pattern takes only hex digits and dashes, so a word such as "list" in this place is not
  // read as an id.
  routes.get("/clients/:id{[0-9a-f-]+}", (c) => {
    const client = world.clients.find(({ id }) => id === c.req.param("id"));
    // An unknown id leaves client undefined, which also differs from the user's company, so both
    // cases end in the same 404.
    if (client?.company !== c.var.user.company) throw notFound("Клиент не найден");
    return c.json(shown(client));
  });

  routes.post("/clients", async (c) => {
    const body = await bodyOf(c, createClientSchema);
    assertMay(c.var.user, "client:write");
    // The new id stands after the body and therefore wins over an id in it.
    const client = clientOf(c.var.user.company, { ...body, id: randomUUID() } as Given);
    world.clients.push(client);
    return c.json(shown(client), 201);
  });
});
