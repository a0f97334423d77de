/*
 * Lists one person's documents in a section that leads on to the form or to a scan. Two queries
 * feed it: the documents themselves and, for somebody else's, the company settings that decide
 * whether the section appears. Each row gets an edit action when the section is editable, and
 * otherwise falls back to opening the scan.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { StyleSheet, Text } from "react-native";
import { companySettings } from "@/company/queries";
import { statusOf } from "@/core/errors";
import { documentTerm, TERM_TONES } from "@/equipment/documents/documentRules";
import { dots } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { Tap } from "@/ui/Tap";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { openScan, staffDocuments } from "./staffDocumentQueries";
import { type StaffDocument, staffDocumentName } from "./staffDocumentRules";

interface Props {
  userId: string;
  /** The signed-in user's own documents. */
  own: boolean;
  editable: boolean;
}

/**
 * Without an `id` the form opens blank, for a new document.
 */
const openForm = (userId: string, id?: string) =>
  router.push({ pathname: "/staff/document", params: { userId, id } });

/** The papers that allow somebody to work on machines, with their terms. */
export function StaffDocumentsSection({ userId, own, editable }: Props) {
  const documents = useQuery(staffDocuments(userId, own));
  // One's own section never looks at the company settings, so they are not requested for it.
  const company = useQuery({ ...companySettings(), enabled: !own });
  const count = documents.data?.length;
  // One's own section goes away when the list is empty or failed with nothing loaded, but stays
  // with a spinner while loading. Somebody else's is hidden until the settings arrive with
  // `staffDocuments` on; its empty list is still shown, with the hint to add papers.
  const isHidden = own
    ? count === 0 || (!documents.data && documents.isError)
    : !company.data?.staffDocuments;
  // A 403 hides the section instead of showing an error. This return has to stay below the hooks,
  // which must run on each render.
  if (isHidden || statusOf(documents.error) === 403) return null;
  return (
    <Section title={own ? "Мои документы" : dots("Документы", count !== undefined && String(count))}>
      <Loaded
        of={documents}
        wait={<Spinner />}
        empty="Документов нет — добавьте допуск, медосмотр, удостоверение."
      >
        {(list) => (
          <Entries of={list}>
            {(document) => (
              <DocumentRow
                document={document}
                edit={editable ? () => openForm(userId, document.id) : undefined}
              />
            )}
          </Entries>
        )}
      </Loaded>
      {editable && <PrimaryButton secondary title="Добавить документ" onPress={() => openForm(userId)} />}
    </Section>
  );
}

function DocumentRow({ document, edit }: { document: StaffDocument; edit?: () => void }) {
  const { text, tone } = useTheme();
  const { number, file, state } = document;
  // Editing wins over the scan. With neither an edit action nor a file, `open` is undefined and
  // the row is disabled.
  const open = edit ?? (file ? () => openScan(document) : undefined);
  return (
    <Tap aria-disabled={!open} disabled={!open} onPress={open} style={styles.row}>
      <Text style={text.body}>{staffDocumentName(document)}</Text>
      {!!number && <Text style={text.secondary}>№ {number}</Text>}
      <Text style={[text.caption, tone[TERM_TONES[state]]]}>
        {dots(documentTerm(document), file && "есть скан")}
      </Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: TAP_SIZE, justifyContent: "center", gap: spacing.xs },
});
