import { api } from "@/core/api";
import { at } from "@/core/at";
import { hasKept, holds } from "@/core/taken";
import type { FleetRepairWarranty } from "@/model/fleet/repairWarranty";
import { formatDateInput, readDay } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { InPlace } from "@/ui/InPlace";
import { Lines } from "@/ui/Lines";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { warrantyBody, warrantyLines } from "./fieldWorkRules";
import { type FleetFieldWork, fieldWorkPath, fleetFieldWork } from "./queries";

interface Props {
  /** The request's. */
  id: string;
  warranty: NonNullable<FleetFieldWork["warranty"]>;
}

/** Until when a repair's works and parts are under warranty. */
export function RepairWarranty({ id, warranty }: Props) {
  const { editable, laborUntil, partsUntil } = warranty;
  if (!editable && !laborUntil && !partsUntil) return null;
  return (
    <Section title="Гарантия на ремонт">
      <Lines of={warrantyLines(warranty)} />
      {editable && (
        <InPlace title="Указать сроки гарантии">
          {(close) => <WarrantyForm id={id} warranty={warranty} close={close} />}
        </InPlace>
      )}
    </Section>
  );
}

const noDate = (text: string) =>
  readDay(text) === undefined ? "Введите дату в формате ДД.ММ.ГГГГ." : undefined;

function WarrantyForm({ id, warranty, close }: Props & { close(): void }) {
  const form = useForm({
    labor: warranty.laborUntil ? formatDateInput(warranty.laborUntil) : "",
    parts: warranty.partsUntil ? formatDateInput(warranty.partsUntil) : "",
  });
  const save = useChange({
    send: (body: FleetRepairWarranty) =>
      api(fieldWorkPath(id) + at("repair-warranty"), { method: "PUT", body }),
    taken: (body) => holds(fleetFieldWork(id), (work) => hasKept(work.warranty, body)),
    refresh: [["requests"]],
    refused: "here",
    done: close,
  });
  return (
    <Form of={form} body={warrantyBody} change={save} save="Сохранить гарантию" cancel={close}>
      <DateField
        of={form}
        name="labor"
        label="Гарантия на работы до"
        warning={({ labor }) => noDate(labor)}
      />
      <DateField
        of={form}
        name="parts"
        label="Гарантия на запчасти до"
        warning={({ parts }) => noDate(parts)}
      />
    </Form>
  );
}
