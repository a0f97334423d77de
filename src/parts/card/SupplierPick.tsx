/*
 * Shows one asked line with a button that unfolds the offers for it. It keeps no state: the pick,
 * the unfolding and the busy flag come from the parent, and presses go back through `toggle` and
 * `pick`. With no offers for the line the button is disabled and a note is shown under it.
 */
import { Text } from "react-native";
import { formatRub } from "@/model/money/roubles";
import type { PartOffer, PartQuote, PartQuoteLine } from "@/model/parts/quoteRecords";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { partQuoteSplitOptions } from "../splitRules";

interface Props {
  quote: PartQuote;
  line: PartQuoteLine;
  /** The chosen offer. */
  pickedId: string | undefined;
  open: boolean;
  busy: boolean;
  toggle(): void;
  /** Without an offer the line stays without an order. */
  pick(offer: PartOffer | null): void;
}

/** Who supplies one line. */
export function SupplierPick({ quote, line, pickedId, open, busy, toggle, pick }: Props) {
  const { text } = useTheme();
  const { article, name, quantity, unit } = line;
  // Each option pairs an offer with that offer's own line, which is where the price and the
  // analogue's article come from.
  const options = partQuoteSplitOptions(quote, line.id);
  // The picked offer may no longer be among the options. The button then falls back to the general
  // word for a supplier, but `pickedId` is still set, so the pick can be withdrawn below.
  const picked = options.find(({ offer }) => offer.id === pickedId);
  const supplier = picked?.offer.supplier.name ?? "Поставщик";
  // The spoken label adds the article, since several lines on one screen can show the same
  // supplier's name.
  return (
    <Group gap="sm">
      <Text style={text.secondary}>{dots(article, name, `${formatNumber(quantity)} ${unit}`)}</Text>
      <PrimaryButton
        secondary
        title={supplier}
        spoken={`${supplier} · ${article}`}
        disabled={busy || options.length === 0}
        onPress={toggle}
      />
      {options.length === 0 && <Text style={text.caption}>Нет предложений по позиции</Text>}
      {open &&
        options.map(({ offer, line: { price, analogArticle } }) => (
          <OptionRow
            key={offer.id}
            title={offer.supplier.name}
            subtitle={dots(
              `${formatRub(price)} за ед.`,
              `${offer.deliveryDays} дн.`,
              analogArticle && `аналог ${analogArticle}`,
            )}
            selected={offer.id === pickedId}
            disabled={busy}
            onPress={() => pick(offer)}
          />
        ))}
      {open && pickedId && (
        <PrimaryButton secondary title="Оставить без заказа" disabled={busy} onPress={() => pick(null)} />
      )}
    </Group>
  );
}
