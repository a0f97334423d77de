/*
 * Lets holders of the `company:write` permission edit the requisites. The settings are read in an
 * inner component, so its query starts only once `AdminOnly` renders its children.
 */
import { AdminOnly } from "@/ui/AdminOnly";
import { RecordScreen } from "@/ui/RecordScreen";
import { useFresh } from "@/ui/useFresh";
import { companySettings } from "../queries";
import { RequisitesForm } from "./RequisitesForm";

/** The company's data for the head of its acts. */
export function RequisitesScreen() {
  return (
    <AdminOnly permission="company:write" title="Реквизиты">
      <Requisites />
    </AdminOnly>
  );
}

function Requisites() {
  const company = useFresh(companySettings());
  return <RecordScreen of={company}>{(settings) => <RequisitesForm company={settings} />}</RecordScreen>;
}
