/*
 * Lets a contractor give up its priority window on a listing after a confirmation in place.
 * `InPlace` hands a `close` function to `Confirmation`, which keeps the chosen reason and sends
 * it. The same `close` serves the cancel button and a successful refusal.
 */
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import { PRIORITY_DECLINE_CHOICES, type PriorityDeclineReason } from "@/model/exchange/exchange";
import { Choice } from "@/ui/Choice";
import { InPlace } from "@/ui/InPlace";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { exchangeKeys, exchangeListing } from "../queries";

/** Gives up the first window, so that other contractors see the request too. */
export function PriorityDecline({ listingId }: { listingId: string }) {
  return (
    <InPlace title="Отказаться от приоритета">
      {(close) => <Confirmation listingId={listingId} close={close} />}
    </InPlace>
  );
}

/**
 * The null entry stands for no reason given and is the initial choice, so a contractor can decline
 * without explaining.
 */
const REASONS = [{ value: null, label: "Не указывать" }, ...PRIORITY_DECLINE_CHOICES];

function Confirmation({ listingId, close }: { listingId: string; close(): void }) {
  const { text } = useTheme();
  const [reason, setReason] = useState<PriorityDeclineReason | null>(null);
  const decline = useChange({
    // `reason` is left out of the body when none was chosen, not sent as null.
    send: (body: { reason?: PriorityDeclineReason }) =>
      api(at("exchange", "listings", listingId, "priority-decline"), { method: "POST", body }),
    // The refusal has taken hold once the listing no longer has a `priorityUntil`.
    taken: () => becomes(exchangeListing(listingId), ({ priorityUntil }) => !priorityUntil),
    refresh: [exchangeKeys.all],
    done: close,
  });
  // While the request is under way the cancel button is disabled, so the confirmation can't be
  // closed with it before the outcome is known.
  return (
    <>
      <Text style={text.body}>Заявка откроется для всех. Ваш активный отклик будет отозван.</Text>
      <Choice
        label="Причина отказа"
        value={reason}
        options={REASONS}
        onChange={(chosen) => setReason(chosen)}
      />
      <PrimaryButton
        title="Отказаться"
        busy={decline.busy}
        onPress={() => decline.run(reason ? { reason } : {})}
      />
      <PrimaryButton secondary title="Отмена" disabled={decline.busy} onPress={close} />
    </>
  );
}
