import type { UseQueryResult } from "@tanstack/react-query";
import type { RequestListPage } from "@/model/requests/requestList";
import { PrimaryButton } from "@/ui/PrimaryButton";

/** A view's requests did not come, or what is on the screen could not be refreshed. */
export function LoadAgain({ of: found }: { of: UseQueryResult<RequestListPage | null> }) {
  return (
    <PrimaryButton
      title="Повторить загрузку заявок"
      busy={found.isFetching}
      onPress={() => found.refetch()}
    />
  );
}
