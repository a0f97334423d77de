/*
 * Decides whether an addition can be composed for the request named in the route. The request is
 * read from the server and then combined with the user's own queued steps, so a report still on
 * the phone already counts. With terms and a user the form opens; a request without terms gets a
 * text that sends the extra work into the report, and until the request is read the screen stays
 * empty.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { Text } from "react-native";
import { useSession } from "@/core/session";
import { withQueuedReport } from "@/sync/queueRules";
import { Screen } from "@/ui/Screen";
import { useTheme } from "@/ui/theme";
import { requestDetail } from "../queries";
import { useOwnSteps } from "../steps/ownItems";
import { AdditionForm } from "./AdditionForm";

/** Where works and parts beyond the request are written up. */
export function AdditionScreen() {
  const { text } = useTheme();
  // Route parameters are strings, so `reconcile` turns the mode on only when it is exactly "1".
  const { id, reportPart, reconcile } = useLocalSearchParams<{
    id: string;
    reportPart?: string;
    reconcile?: string;
  }>();
  const { data: read } = useQuery(requestDetail(id));
  const steps = useOwnSteps(id);
  // Behind the report there is nothing to sign on site any more.
  const request = read && withQueuedReport(read, steps);
  const { user } = useSession();
  const terms = request?.additionTerms;
  if (request && user && terms) {
    return (
      <AdditionForm
        request={request}
        terms={terms}
        user={user}
        reportPart={reportPart}
        reconciles={reconcile === "1"}
      />
    );
  }
  return (
    <Screen>
      {request && (
        <Text style={text.body}>
          Заказчик — своя организация: дополнительные работы впишите в отчёт при сдаче.
        </Text>
      )}
    </Screen>
  );
}
