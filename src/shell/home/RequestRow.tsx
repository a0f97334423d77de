import { router } from "expo-router";
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import type { Query } from "@/core/readNow";
import { becomes } from "@/core/taken";
import { EXCHANGE_EXTENSION_HOURS } from "@/model/exchange/exchange";
import { requestPath, requestScreenPath } from "@/model/requests/requestLinks";
import type { RequestListItem, RequestListPage } from "@/model/requests/requestList";
import { RequestCard } from "@/requests/RequestCard";
import type { preferredRequests } from "@/requests/views/queries";
import { Failure } from "@/ui/Failure";
import { Group } from "@/ui/Group";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { useChange } from "@/ui/useChange";

const endOf = ({ exchangeWaiting }: RequestListItem) => exchangeWaiting?.offersUntil ?? "";

/** A list of the home; nothing when the filters of its view no longer work. */
export type HomeRequests = Query<RequestListPage> | ReturnType<typeof preferredRequests>;

/** Gives the offers for a request of the list on screen more time, one request after another. */
export function useExtension(list: HomeRequests) {
  const [lastId, setLastId] = useState<string | null>(null);
  const { run, busy, error } = useChange<RequestListItem, unknown>({
    send: ({ id, exchangeWaiting }) =>
      api(at("requests", id, "listing", "extend"), {
        method: "PATCH",
        body: { offersUntil: exchangeWaiting?.offersUntil },
      }),
    taken: (item) =>
      becomes(
        list as Query<RequestListPage | null>,
        (now) => !!now?.items.some((one) => one.id === item.id && endOf(one) > endOf(item)),
      ),
    refresh: [["requests"]],
    refused: "here",
  });
  const start = (item: RequestListItem) => {
    setLastId(item.id);
    run(item);
  };
  return { start, busy, lastId, error };
}

interface Props {
  item: RequestListItem;
  now: Date;
  /** The viewer watches whether engineers have opened their assignments. */
  watched: boolean;
  /** Given when the viewer may prolong the offers for a listed request. */
  extension?: ReturnType<typeof useExtension>;
  /** The viewer may tell the contractors more of a listed request. */
  editable: boolean;
}

export function RequestRow({ item, now, watched, extension, editable }: Props) {
  const { id, waiting, exchangeWaiting } = item;
  const card = (
    <RequestCard
      item={item}
      now={now}
      seenNow={watched ? now : undefined}
      onPress={() => router.push(requestPath(id, { approval: waiting?.kind }))}
    />
  );
  if (!extension || !exchangeWaiting) return card;
  return (
    <Group gap="sm">
      {card}
      <SideBySide buttons>
        <PrimaryButton
          secondary
          title={`Продлить на ${EXCHANGE_EXTENSION_HOURS} ч`}
          disabled={extension.busy}
          onPress={() => extension.start(item)}
        />
        {editable && (
          <PrimaryButton
            secondary
            title="Описание и фото"
            onPress={() => router.push(requestScreenPath(id, "edit"))}
          />
        )}
      </SideBySide>
      {extension.lastId === id && <Failure of={[extension]} />}
    </Group>
  );
}
