import { useQuery } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { holds } from "@/core/taken";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { Fold } from "@/ui/Fold";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Spinner } from "@/ui/Spinner";
import { activeWorkTypes } from "../templates/queries";
import { arePermits } from "./assignRules";
import { PermitsField } from "./PermitsField";
import { permitSite } from "./queries";

/** The permits that a site and the works ask for on every request. */
export function PermitSources({ request }: { request: RequestDetail }) {
  return (
    <Fold title="Настроить допуски объекта и шаблонов">
      <Editors request={request} />
    </Fold>
  );
}

function Editors({ request: { site: place, workTypes } }: { request: RequestDetail }) {
  const ids = (workTypes ?? []).map(({ id }) => id);
  const site = useQuery(permitSite(place.id));
  const templates = useQuery({ ...activeWorkTypes(), enabled: ids.length > 0 });
  const reload = () => {
    site.refetch();
    if (ids.length > 0) templates.refetch();
  };
  return (
    <>
      {(site.isError || templates.isError) && (
        <PrimaryButton
          secondary
          title="Повторить загрузку"
          busy={site.isFetching || templates.isFetching}
          onPress={reload}
        />
      )}
      {(site.isLoading || templates.isLoading) && <Spinner />}
      {site.data && <SourceEditor {...site.data} kind="sites" />}
      {templates.data
        ?.filter(({ id }) => ids.includes(id))
        .map((template) => (
          <SourceEditor
            key={template.id}
            {...template}
            kind="work-types"
            hint="Изменение создаёт новую версию шаблона"
          />
        ))}
    </>
  );
}

interface SourceProps {
  kind: "sites" | "work-types";
  id: string;
  name: string;
  requiredPermits?: string[];
  hint?: string;
}

const TOUCHED = [["requests"], ["sites"], ["work-types"], ["fleet"]];

function SourceEditor({ kind, id, name, requiredPermits: titles, hint }: SourceProps) {
  return (
    <PermitsField
      label={`Допуски · ${name}`}
      titles={titles}
      save="Сохранить допуски"
      hint={hint}
      send={(requiredPermits, { key }) =>
        api(at(kind, id), { method: "PATCH", body: { requiredPermits }, idempotencyKey: key })
      }
      taken={(permits) =>
        kind === "sites"
          ? holds(permitSite(id), (site) => arePermits(site.requiredPermits, permits))
          : holds(activeWorkTypes(), (all) =>
              all.some((one) => one.id === id && arePermits(one.requiredPermits, permits)),
            )
      }
      refresh={TOUCHED}
    />
  );
}
