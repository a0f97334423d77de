/*
 * Shows one shipment of a lot's parts back to the supplier, with the forms for what happens to it
 * next. The path is built once here and handed to the children, which send to it or add their own
 * ending. Confirming changes the shipment itself, the dispute part deals with what was not
 * accepted, and the settlement part follows once a dispute is resolved.
 */
import { useState } from "react";
import { at } from "@/core/at";
import type { FilePart } from "@/device/diskType";
import { PickedDocument } from "@/media/PickedDocument";
import type { StockLot } from "@/model/parts/stockLots";
import type { SupplierReturnShipment } from "@/model/parts/supplierReturns";
import { withComma } from "@/model/text/decimals";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Indented } from "@/ui/Indented";
import { InPlace } from "@/ui/InPlace";
import { Lines } from "@/ui/Lines";
import { useForm } from "@/ui/useForm";
import { SupplierSettlement } from "../settlements/SupplierSettlement";
import { ReturnDocument } from "./ReturnDocument";
import { acceptedError, confirmationFields, shipmentLines } from "./returnRules";
import { SupplierDispute } from "./SupplierDispute";
import { useReturnChange } from "./useReturnChange";

interface Props {
  lot: StockLot;
  shipment: SupplierReturnShipment;
  canEdit: boolean;
}

/** Parts of a lot on their way back to the supplier, until he has made good for them. */
export function SupplierReturn({ lot, shipment, canEdit }: Props) {
  // The confirmation is sent to this path as it stands, the dispute form adds "/dispute" and the
  // papers add "/document", so a change here moves all of them.
  const path = at("stock", "lots", lot.id, "supplier-returns", shipment.operationId);
  // The settlement hangs on resolvedAt: with no dispute, or with one still open, it is not
  // rendered.
  return (
    <Indented>
      <Lines of={shipmentLines(shipment, lot.part.unit)} />
      <ReturnDocument kind="waybill" path={path} of={shipment} />
      {canEdit && (
        <InPlace title="Подтверждение возврата">
          {(close) => <ConfirmationForm path={path} shipment={shipment} close={close} />}
        </InPlace>
      )}
      <SupplierDispute path={path} shipment={shipment} canEdit={canEdit} />
      {shipment.dispute?.resolvedAt && (
        <SupplierSettlement path={path} shipment={shipment} canEdit={canEdit} />
      )}
    </Indented>
  );
}

interface FormProps {
  path: string;
  shipment: SupplierReturnShipment;
  close(): void;
}

/**
 * The body has no action, so isChangedSo looks for its fields on the shipment itself. A field
 * added here needs a counterpart of the same name there, or the change won't be recognised as
 * arrived.
 */
function ConfirmationForm({ path, shipment, close }: FormProps) {
  // The waybill is optional: lacks doesn't ask for it, and it reaches the request through
  // useReturnChange, not through the form's texts.
  const [file, setFile] = useState<FilePart | null>(null);
  // The accepted count is the total so far, not an addition: with 7 accepted the form begins with
  // "7", and what is typed takes its place.
  const form = useForm({
    shipmentNumber: shipment.shipmentNumber ?? "",
    accepted: withComma(shipment.accepted),
  });
  return (
    <Form
      of={form}
      body={(typed) => confirmationFields(shipment, typed)}
      lacks={({ shipmentNumber, accepted }) => [
        !shipmentNumber.trim() && "номер отправки",
        !accepted.trim() && "сколько принято",
      ]}
      change={useReturnChange(path, shipment, file, close)}
      save="Сохранить возврат"
      cancel={close}
    >
      <FormField of={form} name="shipmentNumber" label="Номер отправки" maxLength={100} />
      <FormField
        of={form}
        name="accepted"
        label="Поставщик принял"
        keyboardType="decimal-pad"
        error={({ accepted }) => acceptedError(shipment, accepted)}
      />
      <PickedDocument
        title="Приложить накладную"
        file={file}
        onPick={setFile}
        failed="Не удалось выбрать накладную"
      />
    </Form>
  );
}
