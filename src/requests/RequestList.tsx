/*
 * Shows request items in the shared list, one card per item, and a press on a card pushes the path
 * built from that item's id. The cards share one time value, read once for the whole list.
 */
import { router } from "expo-router";
import type { ComponentProps } from "react";
import { requestPath } from "@/model/requests/requestLinks";
import type { RequestListItem } from "@/model/requests/requestList";
import { List } from "@/ui/List";
import { useMinute } from "@/ui/useMinute";
import { RequestCard } from "./RequestCard";

/**
 * The left-out props are set by the component itself; the rest is spread last and would override
 * them.
 */
type ListProps = Omit<ComponentProps<typeof List<RequestListItem>>, "data" | "renderItem" | "keyExtractor">;

/** Requests as cards that open. */
export function RequestList({ items = [], ...list }: ListProps & { items?: RequestListItem[] }) {
  const now = useMinute();
  return (
    <List
      data={items}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => (
        <RequestCard item={item} now={now} onPress={() => router.push(requestPath(item.id))} />
      )}
      {...list}
    />
  );
}
