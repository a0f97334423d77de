import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { useEffect, useState } from "react";
import { Text } from "react-native";
import { useSession } from "@/core/session";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { stockCustody } from "@/stock/queries";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { checklistMarks } from "../checklist/checklistMarks";
import { requestDetail } from "../queries";
import { ReportForm } from "./ReportForm";
import { loadDraft } from "./reportDraft";
import { firstFill, requestFill } from "./typedReport";
import type { Opening } from "./useReportDraft";

/** Where an engineer reports on finished works and hands them in. */
export function CompleteScreen() {
  const { text } = useTheme();
  const { id } = useLocalSearchParams<{ id: string }>();
  const { user } = useSession();
  const { data: request, isLoading } = useQuery(requestDetail(id));
  const opening = useOpening(request, user?.id);
  if (request && user && opening) return <ReportForm request={request} user={user} opening={opening} />;
  if (request || isLoading) return <Spinner />;
  return (
    <Screen>
      <Text role="alert" style={text.body}>
        Нет связи или заявка недоступна
      </Text>
    </Screen>
  );
}

/** Reads what the phone has for the form, once: later reads of the request must not fill it again. */
function useOpening(request: RequestDetail | undefined, userId: string | undefined): Opening | null {
  const queries = useQueryClient();
  const [read, setRead] = useState<{ userId: string; opening: Opening } | null>(null);
  // What one user of the phone has typed is not the next one's.
  const opening = read && read.userId === userId ? read.opening : null;
  useEffect(() => {
    if (opening || !request || userId === undefined) return;
    let isLeft = false;
    const marksRead = queries.ensureQueryData(checklistMarks(userId, request.id)).catch(() => []);
    const draftRead = loadDraft(userId, request.id).catch(() => null);
    void Promise.all([draftRead, marksRead]).then(([draft, marks]) => {
      // The phone's copy will do: the form must open without a network.
      const custody = queries.getQueryData(stockCustody(request.id).queryKey);
      const typed = firstFill(request, draft, marks, custody?.rows);
      const fill = requestFill(request, marks, custody?.rows);
      if (!isLeft) setRead({ userId, opening: { typed, fill, savedAt: draft?.savedAt ?? null } });
    });
    return () => {
      isLeft = true;
    };
  }, [opening, request, userId, queries]);
  return opening;
}
