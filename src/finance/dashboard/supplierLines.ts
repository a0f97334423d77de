/*
 * Builds the lines for one supplier: its name, counts and delays for the row itself, and a line
 * linked to each of its quotes for when the row is opened.
 */
import { formatRub } from "@/model/money/roubles";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { type PartsSupplierRow, supplierQuoteState } from "@/parts/supplierReport";
import type { Line } from "@/ui/Lines";

/**
 * Used both to cut the list and to count the suppliers left over, so the two can't disagree.
 */
export const SHOWN_SUPPLIERS = 15;

export function supplierLines(row: PartsSupplierRow): Line[] {
  const { name, own, invited, offers, chosen, total, saved, late } = row;
  // Parts that are false drop out of the text; 0 answers or 0 choices are still told.
  const served = dots(
    invited !== null && `по ссылке ${invited}`,
    `ответил ${offers}`,
    `выбрали ${chosen}`,
    chosen > 0 && formatRub(total),
    saved > 0 && `экономия ${formatNumber(saved)} ₽`,
  );
  return [
    dots(name, own && "мой"),
    { text: served, kind: "caption" },
    late > 0 && { text: `Позже срока: ${late}`, kind: "caption", tone: "warn" },
  ];
}

export const supplierQuoteLines = ({ quotes }: PartsSupplierRow): Line[] =>
  quotes.map((quote) => ({
    text: dots(quote.number, supplierQuoteState(quote)),
    tone: quote.late ? "warn" : undefined,
    to: { pathname: "/part-quotes/[id]", params: { id: quote.id } },
  }));
