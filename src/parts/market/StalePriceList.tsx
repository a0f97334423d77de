import { useQuery } from "@tanstack/react-query";
import { Banner } from "@/ui/Banner";
import { priceListStaleText } from "../priceListAge";
import { marketPriceList } from "../queries";

/** Warns a seller whose price list is too old to count. */
export function StalePriceList() {
  const { count = 0, stale, updatedAt } = useQuery(marketPriceList()).data ?? {};
  if (count === 0 || !stale || !updatedAt) return null;
  return (
    <Banner tone="crit" tinted body={`${priceListStaleText(updatedAt)} — в вебе, «Запчасти — продажи».`} />
  );
}
