import { useQuery } from "@tanstack/react-query";
import { useSession } from "@/core/session";
import { Fold } from "@/ui/Fold";
import { Loaded } from "@/ui/Loaded";
import { FieldMarkForm } from "./FieldMarkForm";
import { commercialWarrantyField } from "./queries";

interface Props {
  id: string;
  number: string;
}

/** Where the engineer at the machine marks what its maker should cover, also without a network. */
export function CommercialWarrantyField({ id, number }: Props) {
  const { user } = useSession();
  const field = useQuery({ ...commercialWarrantyField(id, user?.id ?? ""), enabled: !!user });
  const refresh = async () => (await field.refetch()).data;
  return (
    <Fold title="Отметить работы для рекламации">
      <Loaded of={field} wait="Загрузка…" missing={({ message }) => message} retry="Повторить">
        {(data) =>
          user && <FieldMarkForm request={{ id, number }} userId={user.id} data={data} refresh={refresh} />
        }
      </Loaded>
    </Fold>
  );
}
