/*
 * Shows the form for one staff document, blank when the route has no `id`, or filled with the
 * record that `RecordToEdit` picks from the person's loaded list.
 */
import { Stack, useLocalSearchParams } from "expo-router";
import { useSession } from "@/core/session";
import { RecordToEdit } from "@/ui/RecordToEdit";
import { useFresh } from "@/ui/useFresh";
import { StaffDocumentForm } from "./StaffDocumentForm";
import { staffDocuments } from "./staffDocumentQueries";

/** Adds a document of somebody on the staff, or changes one. */
export function StaffDocumentScreen() {
  const { userId, id } = useLocalSearchParams<{ userId: string; id?: string }>();
  const isOwn = useSession().user?.id === userId;
  // A new document needs no stored record, so the list is not fetched without an `id`.
  const documents = useFresh({ ...staffDocuments(userId, isOwn), enabled: !!id });
  return (
    <>
      <Stack.Screen options={{ title: id ? "Документ" : "Новый документ" }} />
      <RecordToEdit of={documents} id={id}>
        {(document) => <StaffDocumentForm userId={userId} document={document} />}
      </RecordToEdit>
    </>
  );
}
