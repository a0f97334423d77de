import type { UseQueryResult } from "@tanstack/react-query";
import { ErrorText } from "./ErrorText";
import { PrimaryButton } from "./PrimaryButton";
import { Spinner } from "./Spinner";

/** Stands below a list that comes in pages, until all are there: the machine that is looked for may be on the last. */
export function RestOfList({ of: list }: { of: UseQueryResult<{ items: unknown[]; total: number }> }) {
  const { data, error, isFetching, refetch } = list;
  if (!data || data.items.length >= data.total) return null;
  if (!error) return isFetching && <Spinner />;
  return (
    <>
      <ErrorText text={`Загружены не все: ${data.items.length} из ${data.total}`} />
      <PrimaryButton secondary title="Повторить" busy={isFetching} onPress={() => refetch()} />
    </>
  );
}
