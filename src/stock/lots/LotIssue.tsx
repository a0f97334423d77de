import type { StockLot } from "@/model/parts/stockLots";
import { Failure } from "@/ui/Failure";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { InPlace } from "@/ui/InPlace";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useForm } from "@/ui/useForm";
import { isReason } from "../isReason";
import { useLotChange, useLotForm } from "./useLotChange";

/** Stops the issue of a lot, and allows it again. */
export function LotIssue({ lot: { id, blockedAt } }: { lot: StockLot }) {
  if (blockedAt) return <Unblock lotId={id} />;
  return <InPlace title="Заблокировать выдачу">{(close) => <BlockForm lotId={id} close={close} />}</InPlace>;
}

function Unblock({ lotId }: { lotId: string }) {
  const change = useLotChange(lotId);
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

function BlockForm({ lotId, close }: { lotId: string; close(): void }) {
  const form = useForm({ reason: "" });
  return (
    <Form
      {...useLotForm(lotId, close)}
      of={form}
      body={({ reason }) => (isReason(reason) ? ({ action: "BLOCK", reason } as const) : null)}
      save="Заблокировать выдачу"
    >
      <FormField of={form} name="reason" label="Причина блокировки" maxLength={500} />
    </Form>
  );
}
