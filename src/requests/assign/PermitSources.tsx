/*
 * Edits the permit lists kept on a request's site and on its work templates, not on the request
 * itself. Editors loads these records and renders an editor for each one that the request uses;
 * the editor turns a save into a PATCH of that record. What the user added and removed is merged
 * into a reading made at the time of sending, so that a colleague's permits are not overwritten.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { type Query, readNow } from "@/core/readNow";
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
  // A request without work types gives an empty list, which keeps the template query disabled.
  const ids = (workTypes ?? []).map(({ id }) => id);
  const site = useQuery(permitSite(place.id));
  const templates = useQuery({ ...activeWorkTypes(), enabled: ids.length > 0 });
  const reload = () => {
    site.refetch();
    // `refetch` runs a disabled query as well, so the check has to be repeated here.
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
      {site.data && (
        <SourceEditor kind="sites" source={site.data} record={permitSite(place.id)} find={(read) => read} />
      )}
      {templates.data
        ?.filter(({ id }) => ids.includes(id))
        .map((template) => (
          <SourceEditor
            key={template.id}
            kind="work-types"
            source={template}
            record={activeWorkTypes()}
            find={(all) => all.find(({ id }) => id === template.id)}
            hint="Изменение создаёт новую версию шаблона"
          />
        ))}
    </>
  );
}

interface Source {
  id: string;
  name: string;
  requiredPermits?: string[];
}

/**
 * `T` is what the query reads: the site itself for "sites", the whole list of templates for
 * "work-types". `find` picks the edited record out of it.
 */
interface SourceProps<T> {
  kind: "sites" | "work-types";
  source: Source;
  record: Query<T>;
  /** The source in its record. */
  find(read: T): Source | undefined;
  hint?: string;
}

const TOUCHED = [["requests"], ["sites"], ["work-types"], ["fleet"]];

function SourceEditor<T>({ kind, source, record, find, hint }: SourceProps<T>) {
  const { id, name, requiredPermits: titles } = source;
  const queries = useQueryClient();
  return (
    <PermitsField
      label={`Допуски · ${name}`}
      titles={titles}
      save="Сохранить допуски"
      hint={hint}
      send={async (permits, { key, user }, merge) => {
        const now = find(await readNow(queries, record));
        // A template that has left the active list is not found; with nothing to merge into, the
        // typed permits go out as they are.
        const requiredPermits = now ? merge(now.requiredPermits) : permits;
        return api(at(kind, id), { method: "PATCH", body: { requiredPermits }, idempotencyKey: key, user });
      }}
      taken={(_permits, merge) =>
        holds(record, (read) => {
          const now = find(read);
          // Once the change is in, merging it again alters nothing: with A B seen and A B C typed,
          // a reading of A B X C merges to itself, while A B becomes A B C. A record that is not
          // found never counts as saved.
          return !!now && arePermits(now.requiredPermits, merge(now.requiredPermits));
        })
      }
      refresh={TOUCHED}
    />
  );
}
