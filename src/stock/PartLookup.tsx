/*
 * Searches parts as the user types and hands the picked one to the caller. The typed text goes to
 * the field at once, while the search runs on a copy that settles after a pause. That copy is
 * matched against the phone's catalog if there is one, otherwise it goes to the server.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { useSession } from "@/core/session";
import type { CatalogPart } from "@/model/parts/stockRecords";
import { withComma } from "@/model/text/decimals";
import { Finder } from "./Finder";
import { useOfflineParts } from "./offlineCatalogs";
import { partsFound } from "./queries";
import { isOffered, isSearchable, searchParts } from "./searchRules";

const PAUSE_MS = 300;

interface Props {
  onPick(part: CatalogPart): void;
  onClose(): void;
}

/** Finds a part in the company's catalog: on the phone where its copy is there, else on the server. */
export function PartLookup({ onPick, onClose }: Props) {
  const [typed, setTyped] = useState("");
  const search = useSettled(typed);
  const catalog = useOfflineParts(useSession().user?.id);
  // Also gates the spinner and the error, so a server query that is not in use shows neither.
  const asksServer = !catalog.data && isSearchable(search);
  const answer = useQuery({ ...partsFound(search), enabled: asksServer });
  // False when nothing was asked, undefined until the server answers, and an array after that. The
  // "not found" text needs an empty array, so it does not flash during loading.
  const parts = catalog.data
    ? searchParts(catalog.data, search)
    : asksServer && answer.data?.filter(isOffered);
  return (
    <Finder
      autoFocus
      placeholder="Название или артикул — от 2 букв"
      accessibilityLabel="Поиск запчасти в справочнике"
      value={typed}
      onChangeText={setTyped}
      busy={asksServer && answer.isLoading}
      failed={asksServer && answer.isError && "Справочник не загрузился — заполните строку вручную"}
      nothing={
        isSearchable(search) &&
        parts &&
        parts.length === 0 &&
        `Не нашли «${search}» — заполните строку вручную`
      }
      found={(parts || []).map((part) => ({
        id: part.id,
        title: part.name,
        note: part.article,
        aside:
          part.available === null ? "нет на складах" : `на складах ${withComma(part.available)} ${part.unit}`,
        pick: () => onPick(part),
      }))}
      closeTitle="Закрыть поиск"
      close={onClose}
    />
  );
}

/** The trimmed text once the user pauses. */
function useSettled(typed: string): string {
  const [settled, setSettled] = useState("");
  useEffect(() => {
    // Each change restarts the wait: letters at 0 and 200 ms settle once, at 500 ms.
    const timer = setTimeout(() => setSettled(typed.trim()), PAUSE_MS);
    return () => clearTimeout(timer);
  }, [typed]);
  return settled;
}
