/*
 * Sums up the marketing site's records for chosen weeks. `buildLeadsSummary` first cuts each list
 * down to those weeks, then counts requests and demo entries itself and hands views and visits to
 * `viewsSummary` and `visitorsSummary`, whose totals cover whatever they are given. What a week
 * is, the caller decides: the name from `weekOf` is matched as text against `weeks`. Pages and
 * sources are gathered in maps whose rows appear on first use, so one that is known only from a
 * request still gets its row.
 */
import { type CodeOf, codes } from "@/model/text/codes";
import type { DemoMode } from "../account/demoAccounts";
import type { SiteSource } from "./siteVisits";

// What the marketing site's weeks have brought. The server applies these rules.

const leadKinds = codes({
  OWNER: "Собственник спецтехники",
  FACTORY: "Завод",
  SERVICE_CENTER: "Сервисный центр",
  SOLO: "Сервисный инженер",
});
export const LEAD_KINDS = leadKinds.codes;
export const LEAD_KIND_LABELS = leadKinds.labels;
type LeadKind = CodeOf<typeof LEAD_KINDS>;

/** A request left on the site. */
export interface SiteLead {
  createdAt: string;
  kind: LeadKind;
  /** The page that it was left on; may be empty. */
  source: string;
  wantsOffer: boolean;
  /**
   * Adds the request to the demo's own count of requests, whatever page it was left on.
   */
  afterDemo: boolean;
  /**
   * Null or empty keeps the request out of the visitors' sources, though it still counts in the
   * total.
   */
  visitSource: string | null;
  visitCampaign: string | null;
}

export interface DemoEntry {
  createdAt: string;
  /** The page that the demo was entered from; may be empty. */
  source: string;
  mode: DemoMode;
}

export interface PageViewDay {
  day: string;
  path: string;
  views: number;
  /**
   * Absent plays and ends count as 0.
   */
  videoPlays?: number;
  videoEnds?: number;
}

export interface VisitDay extends SiteSource {
  day: string;
  visits: number;
  /** Distinct ones of that day. */
  visitors: number;
}

export interface SiteRegistration extends SiteSource {
  createdAt: string;
}

/**
 * The name must be written just as in the list of weeks, or the record drops out of the summary.
 */
type WeekOf = (instant: string) => string;

/**
 * Places a bare day at noon UTC, so that it stays the same day in a zone less than 12 hours away.
 * Midnight would already be the day before in zones west of UTC.
 */
const noonOf = ({ day }: { day: string }) => `${day}T12:00:00.000Z`;

const sumOf = <T>(items: readonly T[], value: (item: T) => number) =>
  items.reduce((sum, item) => sum + value(item), 0);

/** How often each text stands in the list, the most frequent first. */
function tally<T extends string>(texts: readonly T[]): [text: T, count: number][] {
  // The map keeps the order of first appearance and the sort is stable, so equal counts stay in
  // that order: B, A, A, B gives B 2, then A 2.
  const counts = new Map<T, number>();
  for (const text of texts) counts.set(text, (counts.get(text) ?? 0) + 1);
  return [...counts].sort(([, a], [, b]) => b - a);
}

const sourcesOf = (records: readonly { source: string }[]) =>
  tally(records.map(({ source }) => source)).map(([source, count]) => ({ source, count }));

/**
 * Goes by the given weeks and not by the records, so a week without any shows 0 and the order is
 * that of `weeks`.
 */
const perWeek = (instants: readonly string[], weekOf: WeekOf, weeks: readonly string[]) =>
  weeks.map((weekStart) => ({
    weekStart,
    count: instants.filter((instant) => weekOf(instant) === weekStart).length,
  }));

/** The views of the site's pages, and what they led to. All records are of these weeks. */
export function viewsSummary(
  pageViews: readonly PageViewDay[],
  leads: readonly SiteLead[],
  demoEntries: readonly DemoEntry[],
  weekOf: WeekOf,
  weeks: readonly string[],
) {
  // Only the type of `newPage` is used here, so its standing below does no harm.
  const pages = new Map<string, ReturnType<typeof newPage>>();
  const newPage = (path: string) => ({ path, views: 0, demo: 0, leads: 0, plays: 0, ends: 0 });
  // Hands out the row that the map holds, not a copy, so what the loops add to it stays.
  const pageOf = (path: string) => {
    const page = pages.get(path) ?? newPage(path);
    pages.set(path, page);
    return page;
  };
  for (const { path, views, videoPlays = 0, videoEnds = 0 } of pageViews) {
    const page = pageOf(path);
    page.views += views;
    page.plays += videoPlays;
    page.ends += videoEnds;
  }
  // Records without a page are skipped, here and for requests, so the pages' numbers may add up to
  // less than the summary's totals.
  for (const { source } of demoEntries) if (source) pageOf(source).demo += 1;
  for (const { source } of leads) if (source) pageOf(source).leads += 1;
  return {
    total: sumOf(pageViews, ({ views }) => views),
    weeks: weeks.map((weekStart) => ({
      weekStart,
      count: sumOf(
        pageViews.filter((day) => weekOf(noonOf(day)) === weekStart),
        ({ views }) => views,
      ),
    })),
    pages: [...pages.values()].sort((a, b) => b.views - a.views || b.leads - a.leads),
  };
}

/** Where the visitors came from, and what they did. All records are of these weeks. */
export function visitorsSummary(
  visitDays: readonly VisitDay[],
  leadSources: readonly SiteSource[],
  registrations: readonly SiteSource[],
  weekOf: WeekOf,
  weeks: readonly string[],
) {
  const rows = new Map<string, ReturnType<typeof newRow>>();
  const newRow = ({ source, campaign }: SiteSource) => ({
    source,
    campaign,
    visits: 0,
    visitors: 0,
    leads: 0,
    registrations: 0,
  });
  const rowOf = (from: SiteSource) => {
    // JSON keeps the two texts apart whatever they contain; simply joined, `a` with `bc` and `ab`
    // with `c` would share a key. A null campaign and an empty one do share a row, which keeps the
    // form seen first.
    const key = JSON.stringify([from.source, from.campaign ?? ""]);
    const row = rows.get(key) ?? newRow(from);
    rows.set(key, row);
    return row;
  };
  for (const day of visitDays) {
    const row = rowOf(day);
    row.visits += day.visits;
    row.visitors += day.visitors;
  }
  // A source without visits gets a row of its own here, with 0 visits, and sorts behind those that
  // have some.
  for (const from of leadSources) rowOf(from).leads += 1;
  for (const from of registrations) rowOf(from).registrations += 1;
  const sums = (days: readonly VisitDay[]) => ({
    visitors: sumOf(days, ({ visitors }) => visitors),
    visits: sumOf(days, ({ visits }) => visits),
  });
  // Visitors are distinct only within a day, so somebody who comes on three days adds 3. The total
  // is therefore no count of different people.
  const { visitors: total, visits } = sums(visitDays);
  return {
    total,
    visits,
    weeks: weeks.map((weekStart) => ({
      weekStart,
      ...sums(visitDays.filter((day) => weekOf(noonOf(day)) === weekStart)),
    })),
    sources: [...rows.values()].sort(
      (a, b) =>
        b.visits - a.visits ||
        b.leads + b.registrations - a.leads - a.registrations ||
        Number(a.source > b.source) - Number(a.source < b.source),
    ),
  };
}

/**
 * Follows what the function returns, so a field changed there shows up in the digest's types as
 * well.
 */
export type LeadsSummary = ReturnType<typeof buildLeadsSummary>;

/** All that the site's weeks have brought. `weekOf` names the week of an instant, `weeks` those to sum up. */
export function buildLeadsSummary(
  allLeads: readonly SiteLead[],
  weekOf: WeekOf,
  weeks: readonly string[],
  allDemoEntries: readonly DemoEntry[] = [],
  allPageViews: readonly PageViewDay[] = [],
  demoRegistrations: readonly string[] = [],
  allVisitDays: readonly VisitDay[] = [],
  allRegistrations: readonly SiteRegistration[] = [],
) {
  const isCovered = (instant: string) => weeks.includes(weekOf(instant));
  const ofWeeks = <T extends { createdAt: string }>(records: readonly T[]) =>
    records.filter(({ createdAt }) => isCovered(createdAt));
  // Uses the same noon as the weekly sums, so a day that is kept here also lands in one of the
  // weeks there.
  const daysOfWeeks = <T extends { day: string }>(days: readonly T[]) =>
    days.filter((day) => isCovered(noonOf(day)));
  const weekly = (records: readonly { createdAt: string }[]) =>
    perWeek(
      records.map(({ createdAt }) => createdAt),
      weekOf,
      weeks,
    );

  // Filtering once, before anything is counted, keeps the figures in step: the weekly counts add
  // up to the total as long as `weeks` names no week twice.
  const leads = ofWeeks(allLeads);
  const demoEntries = ofWeeks(allDemoEntries);
  // A request without a visit source yields an empty list, which `flatMap` drops; an empty
  // campaign becomes null.
  const leadSources = leads.flatMap(({ visitSource, visitCampaign }) =>
    visitSource ? [{ source: visitSource, campaign: visitCampaign || null }] : [],
  );
  // The two counts of registrations are independent: the demo's comes from a list of bare
  // instants, the visitors' from records that carry a source.
  return {
    total: leads.length,
    wantsOffer: leads.filter(({ wantsOffer }) => wantsOffer).length,
    weeks: weekly(leads),
    sources: sourcesOf(leads),
    kinds: tally(leads.map(({ kind }) => kind)).map(([kind, count]) => ({ kind, count })),
    demo: {
      total: demoEntries.length,
      weeks: weekly(demoEntries),
      sources: sourcesOf(demoEntries),
      modes: tally(demoEntries.map(({ mode }) => mode)).map(([mode, count]) => ({ mode, count })),
      leads: leads.filter(({ afterDemo }) => afterDemo).length,
      registrations: demoRegistrations.filter(isCovered).length,
    },
    views: viewsSummary(daysOfWeeks(allPageViews), leads, demoEntries, weekOf, weeks),
    visitors: visitorsSummary(
      daysOfWeeks(allVisitDays),
      leadSources,
      ofWeeks(allRegistrations),
      weekOf,
      weeks,
    ),
  };
}
