import { AdminOnly } from "@/ui/AdminOnly";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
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
  if (company.data) return <RequisitesForm company={company.data} />;
  return (
    <Screen loading={company}>
      <Loaded of={company} failed="Не удалось загрузить. Проверьте связь" retry="Повторить">
        {() => null}
      </Loaded>
    </Screen>
  );
}
