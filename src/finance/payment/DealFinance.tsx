/*
 * Loads a deal's document set and its payment readiness through two independent queries, and shows
 * a section for whichever has data. While a query has no data, because it is loading, has failed
 * or is not allowed to run, its section is simply absent, with no placeholder or error. The ZIP is
 * requested only when the button is pressed.
 */
import { useQuery } from "@tanstack/react-query";
import { at } from "@/core/at";
import { openFile } from "@/media/documents";
import { ChangeButton } from "@/ui/ChangeButton";
import { Lines } from "@/ui/Lines";
import { Section } from "@/ui/Section";
import { dealDocuments, paymentReadiness } from "../queries";
import { readinessLines } from "./paymentRows";

interface Props {
  /** The request's. */
  id: string;
  number: string;
  canDownload: boolean;
  canReadPayment: boolean;
}

/** The papers of a deal, and whether its parties can be billed and paid. */
export function DealFinance({ id, number, canDownload, canReadPayment }: Props) {
  // `enabled` stands after the spread so that the permission flag wins over the query's own
  // options. A false flag stops fetching, yet data already in the cache would still be returned
  // and shown.
  const documents = useQuery({ ...dealDocuments(id), enabled: canDownload }).data;
  const readiness = useQuery({ ...paymentReadiness(id), enabled: canReadPayment }).data;
  const name = `Документы ${number}.zip`;
  return (
    <>
      {documents && (
        <Section title="Комплект документов">
          <Lines
            of={[
              ...documents.files.map(({ label }) => label),
              ...documents.waiting.map((text) => ({ text, kind: "caption" }) as const),
            ]}
          />
          {documents.files.length > 0 && (
            <ChangeButton
              secondary
              title="Скачать комплект ZIP"
              send={() =>
                openFile(`/api/v1${at("requests", id, "deal-documents", "zip")}`, {
                  name,
                  mime: "application/zip",
                })
              }
              taken="onPhone"
            />
          )}
        </Section>
      )}
      {readiness && (
        <Section title="Готовность к оплате">
          <Lines of={readinessLines(readiness)} />
        </Section>
      )}
    </>
  );
}
