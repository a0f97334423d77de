import { SITE_CAMPAIGN_RE, SITE_SOURCE_RE } from "@/model/company/siteSources";
import { codes } from "@/model/text/codes";

// Where the marketing site's visitors come from. The server applies these rules.

/** Any other source that an address is tagged with is its own label. */
export const SITE_SOURCE_LABELS = codes({
  direct: "Прямой заход",
  telegram: "Telegram",
  max: "MAX",
  vk: "ВКонтакте и VK Видео",
  rutube: "Rutube",
  youtube: "YouTube",
  yandex: "Яндекс",
  google: "Google",
  print: "Печать: листовки, визитки (QR)",
  email: "Почта: подпись письма",
  deck: "Презентации",
  "status-link": "Ссылка «Ход ремонта» от исполнителя",
  other: "Другие сайты",
}).labels as Readonly<Record<string, string>>;

/** The site's pages. */
export const SITE_PAGES = [
  "/",
  "/factories",
  "/service-centers",
  "/fleet-owners",
  "/forestry",
  "/engineers",
  "/about",
  "/security",
  "/start",
  "/download",
  "/register",
  "/obrazcy",
  "/obrazcy/akt-remonta-spectehniki",
  "/obrazcy/stoimost-prostoya-spectehniki",
  "/obrazcy/esm-3-smennyj-raport",
  "/obrazcy/reklamaciya-na-spectehniku",
  "/obrazcy/zhurnal-remontov-i-to",
  "/obrazcy/grafik-to-po-motochasam",
  "/obrazcy/zakazy-na-remont-spectehniki",
  "/obrazcy/akt-priema-peredachi-spectehniki",
  "/obrazcy/osmotr-spectehniki-pered-smenoj",
  "/obrazcy/zayavka-na-remont-spectehniki",
  "/obrazcy/putevoj-list-spectehniki-esm-2",
  "/obrazcy/defektnaya-vedomost-spectehniki",
  "/obrazcy/akt-prostoya-spectehniki",
] as const;

/** The hosts of these domains, given as patterns, and of all below them. */
const hostsOf = (...domains: string[]) => new RegExp(`(^|\\.)(${domains.join("|")})$`);

/** The first that fits a referring host names the source. */
export const SITE_REFERRER_RULES: readonly { source: string; hosts: RegExp }[] = [
  { source: "telegram", hosts: hostsOf("t\\.me", "telegram\\.org", "telegram\\.me") },
  { source: "max", hosts: hostsOf("max\\.ru") },
  { source: "vk", hosts: hostsOf("vk\\.com", "vk\\.ru", "vkvideo\\.ru") },
  { source: "rutube", hosts: hostsOf("rutube\\.ru") },
  { source: "youtube", hosts: hostsOf("youtube\\.com", "youtu\\.be") },
  { source: "yandex", hosts: hostsOf("yandex\\.[a-z]+", "ya\\.ru") },
  { source: "google", hosts: hostsOf("google\\.[a-z.]+") },
];

export interface SiteSource {
  source: string;
  campaign: string | null;
}

const plainHost = (host: string) => host.toLowerCase().replace(/^www\./, "");

function hostOf(address: string): string | null {
  try {
    return plainHost(new URL(address).hostname);
  } catch {
    return null;
  }
}

/** Where a visit came from: the tags of its landing address, else the referring site. None: from within the site. */
export function siteSourceOf(
  query: string,
  referrer: string | null | undefined,
  siteHost: string,
): SiteSource | null {
  const tags = new URLSearchParams(query);
  const tag = (name: string) => (tags.get(name) ?? "").trim().toLowerCase();
  const [source, campaign] = [tag("utm_source"), tag("utm_campaign")];
  if (SITE_SOURCE_RE.test(source)) {
    return { source, campaign: SITE_CAMPAIGN_RE.test(campaign) ? campaign : null };
  }
  if (!referrer) return { source: "direct", campaign: null };
  const host = hostOf(referrer);
  const own = plainHost(siteHost);
  if (host !== null && (host === own || host.endsWith(`.${own}`))) return null;
  const rule = host !== null && SITE_REFERRER_RULES.find(({ hosts }) => hosts.test(host));
  return { source: rule ? rule.source : "other", campaign: null };
}
