/*
 * Describes the places a search looks through: who may see one, what it asks the server, and how
 * the answer becomes hits with a title and a route. searchSections filters the table by the user's
 * rights; the search screen then runs found(term) for the sections left and hands each answer back
 * to the hits of the same section. isSearching decides beforehand whether the term is ready to be
 * sent. Sections hold no state: answers live in the query cache under the section's key and the
 * term.
 */
import type { Href } from "expo-router";
import type { ClientPage } from "@/company/catalogQueries";
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { EquipmentPage } from "@/equipment/queries";
import { can } from "@/model/account/rights";
import type { SessionUser } from "@/model/account/sessionUser";
import { modeHasClients } from "@/model/company/companies";
import type { CatalogPart } from "@/model/parts/stockRecords";
import { STATUS_META } from "@/model/requests/requestCodes";
import { requestPath } from "@/model/requests/requestLinks";
import type { RequestListPage } from "@/model/requests/requestList";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { CLAIM_STATUS_LABELS, type ClaimStatus } from "@/model/warranty/claimCodes";

/** The most hits of one kind. */
export const SEARCH_SECTION_SIZE = 8;
const SHORTEST_TERM = 2;

export interface Hit {
  id: string;
  title: string;
  note?: string;
  to: Href;
}

/**
 * Answer binds path and hits together for the type checker only: nothing compares it with what the
 * server really sends.
 */
interface Row<Answer> {
  /**
   * Must differ from row to row, since the screen uses it as the React key of the section.
   */
  title: string;
  /** Names the section's answers in the cache. */
  key: string;
  when(user: SessionUser): boolean;
  path: string;
  query: Record<string, string | number>;
  hits(answer: Answer): Hit[];
}

/**
 * Hides the type of the answer, so that rows with different answers fit into one array and the
 * screen can treat them alike.
 */
const section = <Answer>({ title, key, when, path, query, hits }: Row<Answer>) => ({
  title,
  when,
  // Two rows with the same key would read each other's answers for a term, so a new row needs a
  // key of its own. The term is spread in last and wins over a search in the row's query.
  found: (term: string) => read<unknown>(["search", key, term], path, { query: { ...query, search: term } }),
  // Cut here as well as by the query, because the parts are asked for without a limit: of 30 parts
  // in an answer, 8 are shown.
  hits: (answer: unknown) => hits(answer as Answer).slice(0, SEARCH_SECTION_SIZE),
});

interface FoundClaim {
  id: string;
  number: string;
  status: ClaimStatus;
  requestId: string;
}

/** What a search looks through, in the order of the screen. A row joins with the screen that its hits open. */
const SECTIONS = [
  section<RequestListPage>({
    title: "Заявки",
    key: "requests",
    when: ({ role, companyMode }) => can(role, "request:list", companyMode),
    path: at("requests"),
    query: { pageSize: SEARCH_SECTION_SIZE },
    // A matched act takes the place of the number in the title. Without one the approval is
    // undefined and the link opens the request itself.
    hits: ({ items }) =>
      items.map(({ id, number, title, status, matchedAct }) => ({
        id,
        title: dots(matchedAct ?? number, title),
        note: STATUS_META[status].label,
        to: requestPath(id, { approval: matchedAct && "DOCUMENT" }),
      })),
  }),
  section<EquipmentPage>({
    title: "Техника",
    key: "equipment",
    when: ({ role, companyMode }) => can(role, "catalog:read", companyMode),
    path: at("equipment"),
    query: { pageSize: SEARCH_SECTION_SIZE },
    hits: ({ items }) =>
      items.map(({ id, inventoryNumber, manufacturer, model, plateNumber, serialNumber }) => ({
        id,
        title: dots(inventoryNumber, `${manufacturer} ${model}`),
        note: dots(plateNumber, serialNumber),
        to: { pathname: "/equipment/[id]", params: { id } },
      })),
  }),
  section<ClientPage>({
    title: "Клиенты",
    key: "clients",
    // The role's right alone is not enough: a dispatcher of a SERVICE_CENTER gets this section,
    // one of a FLEET_OWNER does not.
    when: ({ role, companyMode }) => modeHasClients(companyMode) && can(role, "client:read", companyMode),
    path: at("clients"),
    query: { pageSize: SEARCH_SECTION_SIZE },
    hits: ({ items }) =>
      items.map(({ id, name: title }) => ({ id, title, to: { pathname: "/client/[id]", params: { id } } })),
  }),
  section<CatalogPart[]>({
    title: "Запчасти",
    key: "parts",
    when: ({ role, companyMode }) => can(role, "stock:read", companyMode),
    path: at("parts"),
    query: {},
    // A missing or negative amount shows as 0: with -3 available the note says «Свободно 0».
    hits: (parts) =>
      parts.map(({ id, article, name, available, unit }) => ({
        id,
        title: dots(article, name),
        note: `Свободно ${formatNumber(Math.max(0, available ?? 0))} ${unit}`,
        to: { pathname: "/stock-part", params: { partId: id, article } },
      })),
  }),
  section<FoundClaim[]>({
    title: "Исходящие рекламации",
    key: "outgoing-claims",
    when: ({ role, companyMode }) => can(role, "claim:read", companyMode),
    path: at("manufacturer-claims"),
    query: { status: "ALL", limit: SEARCH_SECTION_SIZE },
    // The claim's id only tells the hits apart here; the link takes requestId, so an outgoing
    // claim opens its request, while an incoming one below opens by its own id.
    hits: (claims) =>
      claims.map(({ id, number, status, requestId }) => ({
        id,
        title: number,
        note: CLAIM_STATUS_LABELS[status],
        to: requestPath(requestId),
      })),
  }),
  section<FoundClaim[]>({
    title: "Входящие рекламации",
    key: "incoming-claims",
    // The right to read claims is needed in either case; beyond it, one of the two signs is
    // enough. The double negation turns a missing value or a length of 0 into the boolean that
    // when promises.
    when: ({ role, companyMode, hasIncomingClaims, manufacturerBrands }) =>
      can(role, "claim:read", companyMode) && (!!hasIncomingClaims || !!manufacturerBrands?.length),
    path: at("incoming-claims"),
    query: { status: "ALL", limit: SEARCH_SECTION_SIZE },
    hits: (claims) =>
      claims.map(({ id, number, status }) => ({
        id,
        title: number,
        note: CLAIM_STATUS_LABELS[status],
        to: { pathname: "/incoming-claims/[id]", params: { id } },
      })),
  }),
];

export const searchSections = (user: SessionUser) => SECTIONS.filter(({ when }) => when(user));

/** Whether the server is asked: for a term worth it, and not while the user goes on typing. */
export function isSearching(term: string, typed: string): boolean {
  // The term has to come in trimmed, as the screen sets it: with a space at its end it could never
  // equal the trimmed field.
  return term.length >= SHORTEST_TERM && typed.trim() === term;
}
