/*
 * Offers one of two actions by the lot's `blockedAt`: a button that sends UNBLOCK at once, or a
 * form, opened in place, that sends BLOCK with a reason. Both send through `useLotChange`, so only
 * the body differs.
 */
import type { StockLot } from "@/model/parts/stockLots";
import { Failure } from "@/ui/Failure";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { InPlace } from "@/ui/InPlace";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { tooShort } from "@/ui/tooShort";
import { useForm } from "@/ui/useForm";
import { useLotChange } from "./useLotChange";

/** Stops the issue of a lot, and allows it again. */
export function LotIssue({ lot }: { lot: StockLot }) {
  if (lot.blockedAt) return <Unblock lot={lot} />;
  return <InPlace title="Заблокировать выдачу">{(close) => <BlockForm lot={lot} close={close} />}</InPlace>;
}

/**
 * Allowing the issue takes no reason, so there is no form here, and a failed change has to be
 * shown under the button itself.
 */
function Unblock({ lot }: { lot: StockLot }) {
  const change = useLotChange(lot);
  return (
    <>
      <PrimaryButton
        secondary
        title="Разрешить выдачу"
        busy={change.busy}
        onPress={() => change.run({ action: "UNBLOCK" })}
      />
      <Failure of={[change]} />
    </>
  );
}

function BlockForm({ lot, close }: { lot: StockLot; close(): void }) {
  const form = useForm({ reason: "" });
  // `body` stays null while the reason is too short, and `lacks` names it for the user by the same
  // check.
  return (
    <Form
      of={form}
      change={useLotChange(lot, close)}
      cancel={close}
      body={({ reason }) => (tooShort(reason) ? null : ({ action: "BLOCK", reason } as const))}
      lacks={({ reason }) => [tooShort(reason, 3, "причина блокировки")]}
      save="Заблокировать выдачу"
    >
      <FormField of={form} name="reason" label="Причина блокировки" maxLength={500} />
    </Form>
  );
}
