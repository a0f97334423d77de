/*
 * Words the summary from `buildLeadsSummary` as one message. `siteDigestText` joins the parts in a
 * fixed order, and the helpers for the top source, the campaigns and the best page return an empty
 * string when they have nothing to tell, so their results are appended unchecked.
 */
import { DEMO_MODE_LABELS } from "../account/demoAccounts";
import type { LeadsSummary } from "./siteLeads";
import { SITE_SOURCE_LABELS } from "./siteVisits";

type Visitors = LeadsSummary["visitors"];

/** What the site's weeks have brought, as a message; none when nothing has happened. */
export function siteDigestText(summary: LeadsSummary): { title: string; body: string } | null {
  const { total, wantsOffer, demo, views, visitors } = summary;
  // Visits and registrations do not count here: a week that has only these gives null.
  if (!views.total && !demo.total && !total) return null;
  const seen = `просмотров ${views.total}`;
  const parts = [
    visitors.visits > 0
      ? `${seen}, посетителей около ${visitors.total}${topSourceText(visitors)}${campaignsText(visitors)}`
      : seen,
    demoText(demo),
    `заявок ${total}${wantsOffer > 0 ? ` (КП: ${wantsOffer})` : ""}`,
  ];
  return { title: "Сайт за неделю", body: parts.join(", ") + bestPageText(views) };
}

/**
 * A source has a row for each of its campaigns, so its visits are added up before the sources are
 * compared. Of equal sums the first in the summary's order wins, as the sort is stable.
 */
function topSourceText({ sources }: Visitors): string {
  const visitsOf = new Map<string, number>();
  for (const { source, visits } of sources) {
    if (source !== "direct" && source !== "other") {
      visitsOf.set(source, (visitsOf.get(source) ?? 0) + visits);
    }
  }
  const [top] = [...visitsOf].sort(([, a], [, b]) => b - a);
  // There is no top when all visits are direct or from other sites; a source known only by its
  // requests has 0 visits and is not named either.
  return top && top[1] > 0 ? ` (больше всего пришли из ${SITE_SOURCE_LABELS[top[0]]} — ${top[1]})` : "";
}

function campaignsText({ sources }: Visitors): string {
  // `filter` makes a new array, so sorting leaves the summary's rows in their order. The same
  // campaign under two sources stays two entries.
  const best = sources
    .filter(({ campaign, visits }) => campaign && visits > 0)
    .sort((a, b) => b.visits - a.visits || b.leads + b.registrations - a.leads - a.registrations)
    .slice(0, 3)
    .map(({ campaign, visits, leads, registrations }) => {
      const brought = leads + registrations > 0 ? ` (заявок ${leads}, регистраций ${registrations})` : "";
      return `${campaign} — ${visits}${brought}`;
    });
  return best.length > 0 ? `; по меткам: ${best.join(", ")}` : "";
}

function demoText({ total, modes, leads, registrations }: LeadsSummary["demo"]): string {
  const entered = modes.map(
    ({ mode, count }) => `${DEMO_MODE_LABELS[mode].toLocaleLowerCase("ru")} ${count}`,
  );
  // Built in any case, but shown only when somebody has entered the demo.
  const later = `, после демо — заявок ${leads}${registrations > 0 ? `, регистраций ${registrations}` : ""}`;
  return `входов в демо ${total}${entered.length > 0 ? ` (${entered.join(", ")})` : ""}${total > 0 ? later : ""}`;
}

function bestPageText({ pages }: LeadsSummary["views"]): string {
  // Requests come first here, then demo entries, then views, whereas the summary has its pages by
  // views; sorting a copy keeps that order.
  const [best] = [...pages].sort((a, b) => b.leads - a.leads || b.demo - a.demo || b.views - a.views);
  if (!best || best.leads + best.demo + best.views === 0) return "";
  return `. Лучше всех — ${best.path}: заявок ${best.leads}, демо ${best.demo}, просмотров ${best.views}`;
}
