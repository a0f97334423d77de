/*
 * Puts an existing addition in front of the customer's representative and stores the answer as a
 * step on the phone. The addition is looked up in the request by the id from the route, and
 * nothing is drawn until both are found. The form reports drawing back here, so that scrolling is
 * off while the finger moves.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { useSession } from "@/core/session";
import { tell } from "@/device/dialogs";
import { newStep } from "@/sync/queuedAction";
import { Lines } from "@/ui/Lines";
import { Screen } from "@/ui/Screen";
import { useChange } from "@/ui/useChange";
import { useLeave } from "@/ui/useLeave";
import { useKeepStep } from "../actionProvider";
import { requestDetail } from "../queries";
import { AdditionSignForm } from "./AdditionSignForm";
import { type AdditionSignature, signatureKept } from "./additionSignature";

/** Where the customer's representative answers an addition that the server already has. */
export function AdditionSignScreen() {
  const { id, additionId } = useLocalSearchParams<{ id: string; additionId: string }>();
  const { data: request } = useQuery(requestDetail(id));
  const { user } = useSession();
  const [drawing, setDrawing] = useState(false);
  const keep = useKeepStep();
  const leave = useLeave();
  const addition = request?.additions.find((one) => one.id === additionId);
  const sign = useChange({
    send: async (signature: AdditionSignature) => {
      if (!request || !user) return;
      // The signature's fields are spread beside the addition's id, so one body carries the answer
      // and what it answers.
      const step = newStep("ADDITION_SIGN", user.id, request, { additionId, ...signature });
      // The total travels with the step as the sum belonging to this signature; null becomes
      // undefined. The order matters: if keeping the step fails, the user is neither told that it
      // is saved nor taken off the screen.
      await keep({ ...step, signedTotal: addition?.total ?? undefined });
      await tell(...signatureKept(signature.agree), "Понятно");
      leave();
    },
    taken: "onPhone",
    refresh: [["requests"]],
  });
  return (
    <Screen scrollEnabled={!drawing}>
      {request && addition && (
        <>
          <Lines
            of={[
              { text: `Дополнение № ${addition.seq} к ${request.number}`, kind: "heading" },
              "Передайте телефон представителю заказчика",
            ]}
          />
          <AdditionSignForm
            reason={addition.reason}
            lines={addition.lines}
            total={addition.total}
            sign={sign}
            onDrawing={setDrawing}
          />
        </>
      )}
    </Screen>
  );
}
