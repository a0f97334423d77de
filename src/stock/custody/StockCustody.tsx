/*
 * Loads the custody rows of one request, or of a single visit, and draws each as a CustodyRow,
 * preceded by the parts that coming visits still need. The rows share two changes: one posts a
 * custody step, the other takes a photo and uploads it. Both meet in the shared drafts: the
 * photo's id is attached to the row being inspected, and a recorded step clears what was typed.
 * The loaded custody also supplies the version sent with a step and the limit named in the
 * question before a full return.
 */
import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { books } from "@/core/taken";
import type { takePhoto } from "@/media/takePhoto";
import { sendPhoto } from "@/media/uploadPicked";
import type { StockCustody as Custody, StockCustodyInput } from "@/model/parts/requestStockBodies";
import { followUpPartKey } from "@/model/requests/followUpRules";
import { visitBoard } from "@/requests/visits/visitQueries";
import { plannedPartLines } from "@/requests/visits/visitRules";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { stockCustody } from "../queries";
import { CustodyRow } from "./CustodyRow";
import { isMovedSo, returnQuestion, visitsToPrepare } from "./custodyRules";
import { useCustodyDrafts } from "./useCustodyDrafts";

interface Props {
  /** The request's. */
  id: string;
  /** Shows the parts of one follow-up visit. */
  visitId?: string;
}

/** The way of a request's parts from the warehouse to the engineer, and of what he did not need back. */
export function StockCustody({ id, visitId }: Props) {
  const { text } = useTheme();
  const custody = useQuery(stockCustody(id, visitId));
  // The board only feeds the list of parts to prepare, so a screen of one visit does not fetch it.
  const board = useQuery({ ...visitBoard(id), enabled: !visitId });
  // Empty until the board has loaded, so custody rows can appear first and this list after them.
  const toPrepare = visitId ? [] : visitsToPrepare(id, board.data?.visits ?? []);
  const drafts = useCustodyDrafts();
  const change = useChange({
    // Gives a question only for REQUEST_RETURN without a quantity, and false for other steps or
    // before custody has loaded.
    ask: (body: StockCustodyInput) => !!custody.data && returnQuestion(custody.data, body),
    send: (body) =>
      api<Custody>(at("requests", id, "stock-custody"), {
        method: "POST",
        body: { ...body, visitId },
        ifMatch: custody.data?.version,
      }),
    // Compares the row's events before and after: if it had two, only the third onwards can prove
    // this step, so an equal older one does not count.
    taken: (body) =>
      books(`${body.action} ${followUpPartKey(body)}`, stockCustody(id, visitId), (now, before) =>
        isMovedSo(now, before, body) ? now : undefined,
      ),
    refresh: [["requests"], ["stock"], ["follow-up-visits"]],
    done: drafts.clear,
    refused: "here",
  });
  const photo = useChange({
    // Null means that no picture was taken: nothing is uploaded, and nothing is attached below.
    send: async ({ source }: { row: string; source: typeof takePhoto }, { user }) => {
      const picture = await source();
      if (!picture) return null;
      const { id: photoId } = await sendPhoto<{ id: string }>(at("requests", id, "archive-files"), picture, {
        fields: { kind: "REPAIR_PHOTO" },
        name: `return-${Date.now()}.jpg`,
        user,
      });
      return photoId;
    },
    taken: "onPhone",
    // The row is the one the photo was started for, not the one open now; attach ignores it if
    // another is being inspected.
    done: (photoId, { row }) => photoId && drafts.attach(row, photoId),
    refused: "here",
  });
  return (
    <Loaded of={custody} retryTells retry="Повторить загрузку выдачи запчастей">
      {({ rows }) =>
        (rows.length > 0 || toPrepare.length > 0) && (
          <Section title={visitId ? "Выдача запчастей на выезд" : "Выдача и возврат запчастей"}>
            {toPrepare.length > 0 && (
              <Lines
                of={[
                  { text: "Подготовить на повторный выезд", kind: "secondary" },
                  ...toPrepare.flatMap(plannedPartLines),
                ]}
              />
            )}
            <Entries of={rows} by={followUpPartKey}>
              {(row) => (
                <CustodyRow row={row} isVisit={!!visitId} drafts={drafts} change={change} photo={photo} />
              )}
            </Entries>
            {photo.error && <Text style={text.caption}>{photo.error.message}</Text>}
            <Failure of={[change]} />
          </Section>
        )
      }
    </Loaded>
  );
}
