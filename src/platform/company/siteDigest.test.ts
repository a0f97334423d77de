/*
 * Tests the way from a visit to the weekly message: first how a landing address and a referrer
 * give a source, then how records pass through `buildLeadsSummary` and `siteDigestText` into one
 * text. The digest cases share one week to sum up, which `digest` passes on, so that each lists
 * only its records.
 */
import { expect, test } from "vitest";
import { siteDigestText } from "./siteDigest";
import { buildLeadsSummary, type DemoEntry, type SiteLead, type VisitDay } from "./siteLeads";
import { siteSourceOf } from "./siteVisits";

// Tags win over the referrer only when they fit their pattern: with 41 letters or a space in the
// source the referrer decides, while a bad campaign is dropped alone. `notvk.com` shows that a
// domain must begin the host or follow a dot. The undefined pairs are visits from the site's own
// host or one below it.
test.each([
  ["?utm_source=%20Telegram%20&utm_campaign=May.1", "https://kalvor.example/", "telegram", "may.1"],
  ["?utm_source=telegram&utm_campaign=two%20words", "", "telegram", null],
  [`?utm_source=${"a".repeat(41)}`, "https://www.youtube.com/watch", "youtube", null],
  ["?utm_source=two%20words", "https://m.vk.com/", "vk", null],
  ["", "", "direct", null],
  ["", "no address", "other", null],
  ["", "https://forum.example/", "other", null],
  ["", "https://notvk.com/", "other", null],
  ["", "https://www.google.co.uk/", "google", null],
  ["", "https://ya.ru/", "yandex", null],
  ["", "https://www.kalvor.example/about", undefined, undefined],
  ["", "https://docs.kalvor.example/", undefined, undefined],
])("a visit to '%s' from '%s' comes from %s", (query, referrer, source, campaign) => {
  const found = siteSourceOf(query, referrer, "www.Kalvor.example");
  expect([found?.source, found?.campaign]).toEqual([source, campaign]);
});

const WEEK = "2027-03-01";
/**
 * Comparing ISO texts is enough here: an instant on 8 March is longer than the bare date, hence
 * greater, and falls outside.
 */
const weekOf = (instant: string) => (instant >= WEEK && instant < "2027-03-08" ? WEEK : "another");
const at = "2027-03-03T10:00:00.000Z";
/**
 * The second day is the first after the week, so the digests must say 10 views, not 15.
 */
const views = [
  { day: "2027-03-07", path: "/", views: 10 },
  { day: "2027-03-08", path: "/", views: 5 },
];
const entry = (mode: DemoEntry["mode"]): DemoEntry => ({ createdAt: at, source: "/start", mode });
const visit = (source: string, campaign: string | null, visits: number): VisitDay => ({
  day: "2027-03-02",
  source,
  campaign,
  visits,
  visitors: visits,
});
const lead: SiteLead = {
  createdAt: at,
  kind: "OWNER",
  source: "/start",
  wantsOffer: true,
  afterDemo: false,
  visitSource: "telegram",
  visitCampaign: null,
};
/**
 * The rest follows the parameters of `buildLeadsSummary`: demo entries, page views, demo
 * registrations, visit days. A digest of null comes out as undefined.
 */
const digest = (...[leads, ...rest]: [SiteLead[], DemoEntry[]?, typeof views?, string[]?, VisitDay[]?]) =>
  siteDigestText(buildLeadsSummary(leads, weekOf, [WEEK], ...rest))?.body;

test("the digest tells what the week has brought", () => {
  expect(digest([])).toBeUndefined();
  expect(digest([], [], views)).toBe(
    "просмотров 10, входов в демо 0, заявок 0. Лучше всех — /: заявок 0, демо 0, просмотров 10",
  );
  // The operator's mode was entered later but twice, so it stands first.
  expect(digest([], [entry("FACTORY"), entry("OPERATOR"), entry("OPERATOR")])).toBe(
    "просмотров 0, входов в демо 3 (приложение оператора 2, завод 1), после демо — заявок 0, заявок 0. Лучше всех — /start: заявок 0, демо 3, просмотров 0",
  );
  // Four direct visits count as visitors but name no source.
  expect(digest([lead], [], [], [], [visit("direct", null, 4)])).toBe(
    "просмотров 0, посетителей около 4, входов в демо 0, заявок 1 (КП: 1). Лучше всех — /start: заявок 1, демо 0, просмотров 0",
  );
});

test("it names the source of most visits, and the three best campaigns", () => {
  // The rows of vk add up to 3 + 2 + 1 = 6, level with telegram, which wins because its single row
  // of 6 leads the summary. Campaign c is the fourth and falls out.
  const visits = [
    visit("vk", "a", 3),
    visit("telegram", null, 6),
    visit("vk", "b", 2),
    visit("vk", "c", 1),
    visit("print", "d", 4),
  ];
  expect(digest([lead], [], [], [], visits)).toContain(
    "посетителей около 16 (больше всего пришли из Telegram — 6); по меткам: d — 4, a — 3, b — 2, входов",
  );
  // With 2 visits each, the lead puts telegram first; without it the names decide, and max comes
  // before telegram and youtube.
  const equal = [visit("youtube", null, 2), visit("max", null, 2), visit("telegram", null, 2)];
  expect(digest([lead], [], [], [], equal)).toContain("из Telegram — 2)");
  // The page views are needed here, since visits alone give no digest.
  expect(digest([], [], views, [], equal)).toContain("из MAX — 2)");
});
