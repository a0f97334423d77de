/*
 * Shows the document form for the machine and the optional document id in the route.
 */
import { useQuery } from "@tanstack/react-query";
import { Stack, useLocalSearchParams } from "expo-router";
import { RecordToEdit } from "@/ui/RecordToEdit";
import { Screen } from "@/ui/Screen";
import { DocumentForm } from "./DocumentForm";
import { equipmentDocuments } from "./documentQueries";

/** Adds a document to a machine, or changes one. */
export function EquipmentDocumentScreen() {
  // Without an id the form opens for a new document.
  const { equipmentId, id } = useLocalSearchParams<{ equipmentId: string; id?: string }>();
  // A new document needs nothing from the list, so the query is enabled only when there is an id
  // to look up.
  const documents = useQuery({ ...equipmentDocuments(equipmentId), enabled: !!id });
  return (
    <Screen>
      <Stack.Screen options={{ title: id ? "Документ" : "Новый документ" }} />
      <RecordToEdit of={documents} id={id}>
        {(document) => <DocumentForm equipmentId={equipmentId} document={document} />}
      </RecordToEdit>
    </Screen>
  );
}
