/*
 * Loads the works and photos that the user at the machine may mark, and hands them to
 * FieldMarkForm once both the user and the data are there. The form's refresh reads the same query
 * again and gives it the fresh data as a promise.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { readNow } from "@/core/readNow";
import { useSession } from "@/core/session";
import { Fold } from "@/ui/Fold";
import { Loaded } from "@/ui/Loaded";
import { Section } from "@/ui/Section";
import { FieldMarkForm } from "./FieldMarkForm";
import { commercialWarrantyField } from "./queries";

interface Props {
  id: string;
  number: string;
}

/** Where the engineer at the machine marks what its maker should cover, also without a network. */
export function CommercialWarrantyField({ id, number }: Props) {
  const { user } = useSession();
  const queries = useQueryClient();
  // The query belongs to one request and one user, so it stays off until the session has a user.
  const marked = commercialWarrantyField(id, user?.id ?? "");
  const field = useQuery({ ...marked, enabled: !!user });
  return (
    <Fold title="Отметить работы для рекламации">
      <Loaded of={field} wait="Загрузка…" missing={({ message }) => message} retry="Повторить">
        {(data) =>
          user && (
            <Section title="Работы для рекламации">
              <FieldMarkForm
                request={{ id, number }}
                userId={user.id}
                data={data}
                refresh={() => readNow(queries, marked)}
              />
            </Section>
          )
        }
      </Loaded>
    </Fold>
  );
}
