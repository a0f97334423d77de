import { dots } from "@/model/text/texts";

/** How many photos there are of those that a request takes. */
export function photoCount(count: number, limit: number, editable: boolean): string {
  return dots(
    `${count} из ${limit}`,
    editable && count >= limit && "больше добавить нельзя",
    !editable && count === 0 && "фотографий нет",
  );
}
