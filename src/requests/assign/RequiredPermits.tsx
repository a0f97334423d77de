import { useQueryClient } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { useFormVersion } from "@/ui/useFormVersion";
import { requestDetail } from "../queries";
import { PermitsField } from "./PermitsField";

interface Props {
  request: RequestDetail;
  /** Something is typed that has not been saved. */
  isEditing: boolean;
  onEditing(editing: boolean): void;
}

interface Stored {
  permits: string[];
  /** The request's new version. */
  version: string;
}

/** The permits that this one request asks for. */
export function RequiredPermits({ request, isEditing, onEditing }: Props) {
  const { id, requiredPermits } = request;
  const detail = requestDetail(id);
  const queries = useQueryClient();
  const withVersion = useFormVersion(
    detail,
    (read) => ({ version: read.updatedAt, sent: read.requiredPermits }),
    isEditing,
  );
  return (
    <PermitsField
      label="Требования к допускам"
      placeholder="Один допуск на строку"
      titles={requiredPermits}
      save="Сохранить требования"
      send={(permits) =>
        withVersion(
          (ifMatch) =>
            api<Stored>(at("requests", id, "assign-requirements"), {
              method: "PUT",
              body: { permits },
              ifMatch,
            }),
          permits,
        )
      }
      refresh={[detail.queryKey]}
      done={({ permits, version }) =>
        queries.setQueryData(
          detail.queryKey,
          (current) => current && { ...current, requiredPermits: permits, updatedAt: version },
        )
      }
      onEditing={onEditing}
    />
  );
}
