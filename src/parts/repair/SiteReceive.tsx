/*
 * Renders the button that records ordered parts as received on site, or nothing when
 * `canReceiveOnSite` refuses. A press builds an action with `receivedStep` and passes it to `keep`
 * through `useChange`. The actions queued for the request feed the same check, so the button
 * disappears once its own action is among them.
 */
import { serverNow } from "@/core/serverClock";
import { useCan, useSession } from "@/core/session";
import { tell } from "@/device/dialogs";
import type { PartsWait } from "@/model/parts/partsWait";
import { useKeepStep, useQueuedActions } from "@/requests/actionProvider";
import type { NewAction } from "@/sync/queuedAction";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useChange } from "@/ui/useChange";
import { canReceiveOnSite, receivedStep } from "./siteReceiveRules";

interface Props {
  wait: PartsWait;
  requestId: string;
  requestNumber: string;
  assigneeId: string | null;
}

/** Parts that go straight to the machine are marked as received there, also without a network. */
export function SiteReceive({ wait, requestId, requestNumber, assigneeId }: Props) {
  const { user } = useSession();
  const mayBook = useCan()("stock:write");
  const queued = useQueuedActions(requestId);
  const keep = useKeepStep();
  const isPickup = wait.deliveryKind === "PICKUP";
  const receive = useChange<NewAction>({
    send: keep,
    taken: "onPhone",
    refresh: [["requests"]],
    refused: ["Не сохранено", "Повторите"],
    done: () =>
      void tell(
        isPickup ? "Забрал" : "Запчасти у вас",
        `Заказ ${wait.quoteNumber} — позиции встанут в заявку. Без связи отметка уйдёт сама, как появится сеть`,
      ),
  });
  // `user` is tested first because the rest of the condition and the press handler read `user.id`.
  if (!user || !canReceiveOnSite(wait, assigneeId, { id: user.id, mayBook }, queued)) return null;
  const request = { id: requestId, number: requestNumber };
  // The step is built inside the press handler, so its id and queue time come from the moment of
  // the press, not of the render.
  return (
    <PrimaryButton
      title={isPickup ? "Забрал" : "Получил на объекте"}
      busy={receive.busy}
      onPress={() => receive.run(receivedStep(wait, request, user.id, serverNow()))}
    />
  );
}
