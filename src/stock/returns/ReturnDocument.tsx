/*
 * Shows a paper attached to a supplier return as a line to press, and opens it. The kind picks the
 * wording and the query added to the shipment's document path, while the record passed in supplies
 * the file's name and type.
 */
import { openAttached } from "@/media/documents";
import { Lines } from "@/ui/Lines";

/**
 * The installment query ends in an open parameter and the id is glued right behind it, giving
 * "?kind=settlement&installmentId=i" for id "i". The other kinds must be used without an
 * installmentId, or it would run into their query.
 */
const KINDS = {
  waybill: {
    label: "Накладная · ",
    title: "Накладная",
    failed: "Не удалось открыть накладную",
    query: "",
  },
  answer: {
    label: "Ответ поставщика · ",
    title: "Ответ поставщика",
    failed: "Не удалось открыть ответ поставщика",
    query: "?kind=dispute",
  },
  fulfilment: {
    label: "Подтверждение · ",
    title: "Подтверждение исполнения",
    failed: "Не удалось открыть подтверждение",
    query: "?kind=settlement",
  },
  installment: {
    label: "",
    title: "Подтверждение исполнения",
    failed: "Не удалось открыть подтверждение",
    query: "?kind=settlement&installmentId=",
  },
} as const;

interface Props {
  kind: keyof typeof KINDS;
  /** The shipment's. */
  path: string;
  of: { documentName?: string | null | undefined; documentType?: string | null | undefined } | undefined;
  installmentId?: string;
}

/** Opens a paper of a return to a supplier, where there is one. */
export function ReturnDocument({ kind, path, of: record, installmentId = "" }: Props) {
  const { label, title, failed, query } = KINDS[kind];
  const name = record?.documentName;
  const open = () =>
    name &&
    openAttached({
      path: `${path}/document${query}${installmentId}`,
      name,
      mime: record.documentType,
      title,
      failed,
    });
  // A missing or empty name makes the entry false instead of a line.
  return <Lines of={[!!name && { text: label + name, press: open }]} />;
}
