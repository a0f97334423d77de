/*
 * Serves three forms from one route, picked by the mode parameter once DealFormScreen has supplied
 * the request. They share one path: texts live in a form store, body turns them into what is sent
 * or null while they aren't fit, and useChange sends it. Its taken check compares the request's
 * detail with what was sent, and done tells the user and leaves the screen.
 */
import { useLocalSearchParams } from "expo-router";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes, holds } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { missingReason } from "@/model/server/limits";
import { requestDetail } from "@/requests/queries";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { useTheme } from "@/ui/theme";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { DealForm, DealFormScreen } from "../deal/DealFormScreen";
import { StarChoice } from "./StarChoice";

/** Where a customer reviews his contractor, and where the contractor answers that or complains about it. */
export function ReviewScreen() {
  const { mode } = useLocalSearchParams<{ mode?: string }>();
  return (
    <DealFormScreen>
      {(request) => {
        // Any mode other than these two, including none, opens the customer's own review form.
        if (mode === "reply") return <ReplyForm request={request} />;
        return mode === "complain" ? <ComplaintForm request={request} /> : <ReviewForm request={request} />;
      }}
    </DealFormScreen>
  );
}

/**
 * Title and advice shared by the three forms when a change is refused.
 */
const REFUSED = ["Не получилось", "Проверьте связь и повторите"] as const;

interface ReviewInput {
  rating: number;
  /**
   * Null when the customer wrote nothing but blanks.
   */
  comment: string | null;
}

function ReviewForm({ request }: { request: RequestDetail }) {
  const { id, contractor } = request;
  const { text } = useTheme();
  const leave = useLeave();
  const review = contractor?.review;
  // An existing review fills the form, which makes this an edit. Without one the rating is an
  // empty text, and that keeps the body null until a star is chosen.
  const form = useForm({ rating: String(review?.rating ?? ""), comment: review?.comment ?? "" });
  // The existing review also decides the method: PATCH changes it, POST creates one. Only the POST
  // carries an idempotency key, because repeating it could otherwise create a second review, while
  // repeating the same edit ends in the same state.
  const save = useChange<ReviewInput, unknown>({
    send: (body, { key }) =>
      api(at("requests", id, "review"), {
        method: review ? "PATCH" : "POST",
        body,
        ...(!review && { idempotencyKey: key }),
      }),
    // Both fields must match what was sent. Body trims the comment and turns an empty one into
    // null, so an untouched comment is compared as null with null.
    taken: ({ rating, comment }) =>
      holds(requestDetail(id), (seen) => {
        const left = seen.contractor?.review;
        return left?.rating === rating && left.comment === comment;
      }),
    refresh: [["requests"]],
    refused: REFUSED,
    // The title depends on whether there was a review when this render took place, just like the
    // method.
    done: () => {
      const title = review ? "Отзыв обновлён" : "Отзыв сохранён";
      void tell(title, "Его увидят другие заказчики в откликах исполнителя");
      leave();
    },
  });
  return (
    <DealForm
      request={request}
      of={form}
      body={({ rating, comment }) =>
        rating ? { rating: Number(rating), comment: comment.trim() || null } : null
      }
      lacks={({ rating }) => [!rating && "оценка"]}
      change={save}
      save={review ? "Сохранить" : "Оставить отзыв"}
    >
      <Text style={text.secondary}>
        {`Оценка исполнителя ${contractor?.company.name ?? ""} — её увидят другие заказчики в откликах. Поправить можно 7 дней.`}
      </Text>
      <StarChoice of={form} name="rating" />
      <FormField
        of={form}
        name="comment"
        label="Комментарий, необязательно"
        placeholder="Сроки, качество, общение"
        multiline
        numberOfLines={4}
      />
    </DealForm>
  );
}

/**
 * The least length of a reply. It is used both for building the body and for naming what is
 * lacking, so the two can't disagree.
 */
const MIN_REPLY = 2;

function ReplyForm({ request }: { request: RequestDetail }) {
  const { id, source } = request;
  const leave = useLeave();
  const form = useForm({ reply: "" });
  // A reply is sent once and can't be edited, so this is a plain POST with a key and has no PATCH
  // branch.
  const reply = useChange<{ reply: string }, unknown>({
    send: (body, { key }) =>
      api(at("requests", id, "review", "reply"), { method: "POST", body, idempotencyKey: key }),
    // The stored reply has to equal the trimmed text, as body trims before sending.
    taken: (body) => becomes(requestDetail(id), (seen) => seen.source?.review?.reply === body.reply),
    refresh: [["requests"]],
    refused: REFUSED,
    done: () => {
      void tell("Ответ опубликован", "Заказчик получит уведомление");
      leave();
    },
  });
  // The customer's comment is repeated above the field, so the contractor sees what he is
  // answering. A review without a comment leaves that line empty.
  return (
    <DealForm
      request={request}
      of={form}
      body={(typed) => (tooShort(typed.reply, MIN_REPLY) ? null : { reply: typed.reply.trim() })}
      lacks={(typed) => [tooShort(typed.reply, MIN_REPLY, "ответ")]}
      change={reply}
      save="Ответить"
    >
      <Lines of={[source?.review?.comment]} />
      <FormField
        of={form}
        name="reply"
        label="Ответ на отзыв"
        hint="Ответ один, исправить его нельзя"
        multiline
        numberOfLines={4}
      />
    </DealForm>
  );
}

function ComplaintForm({ request }: { request: RequestDetail }) {
  const { id } = request;
  const { text } = useTheme();
  const leave = useLeave();
  const form = useForm({ reason: "" });
  const complain = useChange<{ reason: string }, unknown>({
    send: (body, { key }) =>
      api(at("requests", id, "review", "complaint"), { method: "POST", body, idempotencyKey: key }),
    // Matching the reason alone isn't enough: an earlier complaint that was already decided may
    // carry the same words. The status must be open as well.
    taken: ({ reason }) =>
      becomes(requestDetail(id), ({ source }) => {
        const complaint = source?.reviewComplaint;
        return complaint?.status === "OPEN" && complaint.reason === reason;
      }),
    refresh: [["requests"]],
    refused: REFUSED,
    done: () => {
      void tell("Жалоба отправлена", "Её рассмотрит владелец платформы, решение придёт уведомлением");
      leave();
    },
  });
  // missingReason counts the characters still needed. While it is above zero the body stays null
  // and the hint shows that count; at zero the hint switches to what happens next.
  return (
    <DealForm
      request={request}
      of={form}
      body={({ reason }) => (missingReason(reason) > 0 ? null : { reason: reason.trim() })}
      change={complain}
      save="Отправить жалобу"
    >
      <Text style={text.secondary}>
        Если отзыв оскорбительный или не о работе, владелец платформы скроет его — он перестанет входить в
        оценку. Несогласие с оценкой — повод ответить, а не жаловаться.
      </Text>
      <FormField
        of={form}
        name="reason"
        label="Что не так с отзывом"
        hint={({ reason }) =>
          missingReason(reason) > 0 ? `Ещё ${missingReason(reason)} символов` : "Решение придёт уведомлением"
        }
        multiline
        numberOfLines={4}
      />
    </DealForm>
  );
}
