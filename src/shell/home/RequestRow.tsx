import { router } from "expo-router";
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import { EXCHANGE_EXTENSION_HOURS } from "@/model/exchange/exchange";
import { requestPath, requestScreenPath } from "@/model/requests/requestLinks";
import type { RequestListItem } from "@/model/requests/requestList";
import { requestDetail } from "@/requests/queries";
import { RequestCard } from "@/requests/RequestCard";
import { Failure } from "@/ui/Failure";
import { Group } from "@/ui/Group";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { useChange } from "@/ui/useChange";

/** Gives the offers for a listed request more time, one request after another. */
export function useExtension() {
  const [lastId, setLastId] = useState<string | null>(null);
  const { run, busy, error } = useChange<RequestListItem, unknown>({
    send: ({ id, exchangeWaiting }) =>
      api(at("requests", id, "listing", "extend"), {
        method: "PATCH",
        body: { offersUntil: exchangeWaiting?.offersUntil },
      }),
    taken: ({ id, exchangeWaiting }) =>
      becomes(
        requestDetail(id),
        ({ listing }) => !!listing && listing.offersUntil > (exchangeWaiting?.offersUntil ?? ""),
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
