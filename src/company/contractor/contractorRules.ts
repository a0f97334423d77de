/*
 * Turns a contractor's figures into single lines of text and cleans the address typed for the
 * public page. contractorProfileLine and figuresLine share arrivalAndReturns, so arrival and
 * returns read alike in both, and the former also takes in engineersSummaryLine. Parts that don't
 * apply are handed to dots as false or an empty text and leave no separator behind.
 */
import { arrivalLabel, type EngineersSummary, percentLabel } from "@/model/company/contractorProfile";
import type { ContractorFigures } from "@/model/exchange/listings";
import { ratingLabel } from "@/model/exchange/offers";
import { formatNumber } from "@/model/text/numbers";
import { dots, plural } from "@/model/text/texts";

export interface CompanyProfile {
  company: { name: string };
  profile: {
    brands: string[];
    equipmentKinds: string[];
    workKinds: string[];
    cities: string[];
    about: string | null;
    foundedYear: number | null;
    inCatalog: boolean;
    /** Set elsewhere; sent back as it came. */
    otherBrandQuotes: unknown;
    /** The address of the public page, while there is one. */
    publicSlug: string | null;
  };
  stats: {
    closedTotal: number;
    closedExchange: number;
    arrivalHours: number | null;
    returnRate: number | null;
    rating: { average: number | null; count: number };
  };
  engineers: EngineersSummary;
}

/**
 * Keeps the line short: brands after the third are dropped without a mark, in the order they came.
 */
const ATTESTED_SHOWN = 3;

/**
 * Names only the stronger group by experience. With 2 engineers of ten years and 4 of five, just
 * "стаж от 10 лет — 2" appears; the five-year count is used when nobody has ten.
 */
export function engineersSummaryLine(summary: EngineersSummary): string {
  const { engineers, attested, experienced10, experienced5 } = summary;
  if (engineers === 0) return "";
  return dots(
    `${engineers} ${plural(engineers, "инженер", "инженера", "инженеров")}`,
    ...attested
      .slice(0, ATTESTED_SHOWN)
      .map(
        ({ brand, count }) =>
          `${count} ${plural(count, "аттестован", "аттестованы", "аттестованы")} ${brand}`,
      ),
    experienced10 > 0 && `стаж от 10 лет — ${experienced10}`,
    experienced10 === 0 && experienced5 > 0 && `стаж от 5 лет — ${experienced5}`,
  );
}

type Figures = Pick<ContractorFigures, "closedTotal" | "arrivalHours" | "returnRate" | "engineers">;

/**
 * Null means the figure is unknown and drops its part. Zero is a real figure and stays, so a
 * returnRate of 0 still shows as "возвраты 0 %".
 */
const arrivalAndReturns = ({ arrivalHours, returnRate }: Pick<Figures, "arrivalHours" | "returnRate">) => [
  arrivalHours !== null && `выезд ${arrivalLabel(arrivalHours)}`,
  returnRate !== null && `возвраты ${percentLabel(returnRate)}`,
];

/** A contractor in one line, as his offers show him. */
export const contractorProfileLine = (profile: Figures): string =>
  dots(
    `закрыто ${formatNumber(profile.closedTotal)}`,
    ...arrivalAndReturns(profile),
    engineersSummaryLine(profile.engineers),
  );

export const figuresLine = (stats: CompanyProfile["stats"]): string =>
  dots(
    `закрыто ${formatNumber(stats.closedTotal)}`,
    `по бирже ${formatNumber(stats.closedExchange)}`,
    ...arrivalAndReturns(stats),
    ratingLabel(stats.rating),
  );

/** What may stand in the address of a public page. */
export const slugOf = (typed: string) => typed.toLowerCase().replace(/[^a-z0-9-]/g, "");
