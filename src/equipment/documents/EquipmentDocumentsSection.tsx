/*
 * Lists a machine's papers on its page and leads to the form that adds or changes them. The right
 * to write decides whether the add button appears, and isEditable then decides for each row
 * whether a tap edits. The list comes from the same query as the one behind the form, so both
 * share one cached copy.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { Pressable, StyleSheet, Text } from "react-native";
import { useCan, useSession } from "@/core/session";
import { openEquipmentDocument } from "@/media/documents";
import { dots } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { equipmentDocuments } from "./documentQueries";
import { documentName, documentTerm, type EquipmentDocument, isEditable, TERM_TONES } from "./documentRules";

/**
 * Without an id the form adds a document; with one it changes that document.
 */
const openForm = (equipmentId: string, id?: string) =>
  router.push({ pathname: "/equipment/document", params: { equipmentId, id } });

/** A machine's papers with their terms. */
export function EquipmentDocumentsSection({ equipmentId }: { equipmentId: string }) {
  const { user } = useSession();
  // Necessary but not sufficient for a row: an engineer who may write still can't edit an
  // insurance policy, or a paper added by someone else.
  const mayWrite = useCan()("document:write");
  const documents = useQuery(equipmentDocuments(equipmentId));
  const isEngineer = user?.role === "ENGINEER";
  let tail = mayWrite ? " — добавьте страховку, техосмотр, ПСМ" : "";
  // Replaces the hint above, because the form offers an engineer only the kind OTHER, so insurance
  // or inspection would be the wrong thing to suggest.
  if (isEngineer) tail = " — старые заказ-наряды, акты и фото узлов: «Добавить документ»";
  return (
    <Section title={dots("Документы", documents.data && String(documents.data.length))}>
      <Loaded
        of={documents}
        wait={<Spinner />}
        failed="Не удалось загрузить документы"
        empty={`Документов нет${tail}.`}
      >
        {(list) => (
          <Entries of={list}>
            {(document) => (
              <DocumentRow
                document={document}
                edit={
                  user && mayWrite && isEditable(document, user)
                    ? () => openForm(equipmentId, document.id)
                    : undefined
                }
              />
            )}
          </Entries>
        )}
      </Loaded>
      {mayWrite && (
        <PrimaryButton secondary title="Добавить документ" onPress={() => openForm(equipmentId)} />
      )}
    </Section>
  );
}

/**
 * A tap does one thing: it edits where that is allowed, and otherwise opens the scan. An engineer
 * who taps a policy with a scan sees the scan; without one, the row is disabled.
 */
function DocumentRow({ document, edit }: { document: EquipmentDocument; edit?: () => void }) {
  const { colors, text } = useTheme();
  // `state` comes with the document and isn't worked out here; it picks the colour through
  // TERM_TONES.
  const { number, file, inPassport, state } = document;
  const open = edit ?? (file ? () => openEquipmentDocument(document) : undefined);
  return (
    <Pressable
      role="button"
      aria-disabled={!open}
      disabled={!open}
      onPress={open}
      style={({ pressed }) => [styles.row, pressed && { backgroundColor: colors.iron }]}
    >
      <Text style={text.body}>{documentName(document)}</Text>
      {!!number && <Text style={text.secondary}>№ {number}</Text>}
      <Text style={[text.caption, { color: colors[TERM_TONES[state]] }]}>
        {dots(documentTerm(document), file && "есть скан", inPassport && "в паспорте")}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: TAP_SIZE, justifyContent: "center", gap: spacing.xs },
});
