/*
 * Gets a link token for the customer from the server and opens the share dialog with the finished
 * address. One change serves two cases: a plain request for the link, and a rotation, told apart
 * by the boolean passed to `run`. The answer is kept in local state, which brings up the expiry
 * text and the rotate button.
 */
import { useNavigation } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { ApiError } from "@/core/errors";
import { webUrl } from "@/core/server";
import { tell } from "@/device/dialogs";
import { shareText } from "@/device/share";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { CUSTOMER_LINK_TEXTS, customerLinkExpiryText } from "../customerLink";

interface Link {
  token: string;
  /** None while the link has no fixed end. */
  expiresAt: string | null;
}

/** Sends the customer a link under which he follows the request. */
export function CustomerLink({ requestId, number }: { requestId: string; number: string }) {
  const { text } = useTheme();
  // Starts empty on each mount, so rotation is offered only after a link was obtained on this
  // card.
  const [link, setLink] = useState<(Link & { rotated: boolean }) | null>(null);
  const navigation = useNavigation();
  const tellFailure = (failure: Error) =>
    void tell("Не получилось", failure instanceof ApiError ? failure.message : "Нет связи — повторите");
  const share = useChange({
    // A plain request yields false instead of a question; rotation yields a destructive one to
    // confirm.
    ask: (rotated: boolean) =>
      rotated && {
        title: CUSTOMER_LINK_TEXTS.rotateTitle,
        text: CUSTOMER_LINK_TEXTS.rotateMessage,
        yes: CUSTOMER_LINK_TEXTS.rotate,
        destructive: true,
      },
    send: (rotated, { key }) => {
      const path = at("requests", requestId, "customer-link");
      return api<Link>(rotated ? `${path}/rotate` : path, { method: "POST", idempotencyKey: key });
    },
    taken: "onPhone",
    refused: tellFailure,
    // The link is stored before the focus check, so the card shows it even when sharing is
    // skipped. Without that check the share dialog could open over another screen the user has
    // moved to meanwhile.
    done: (answer, rotated) => {
      setLink({ ...answer, rotated });
      if (!navigation.isFocused()) return;
      const text = `Заявка ${number}: ход работ и акт — ${webUrl()}/s/${answer.token}`;
      shareText(text).catch(tellFailure);
    },
  });
  return (
    <>
      <PrimaryButton
        secondary
        title="Ссылка для заказчика"
        busy={share.busy}
        onPress={() => share.run(false)}
      />
      {link && (
        <>
          <Text style={text.caption}>
            {link.rotated && `${CUSTOMER_LINK_TEXTS.rotated}. `}
            {customerLinkExpiryText(link.expiresAt)}
          </Text>
          <PrimaryButton
            secondary
            title={CUSTOMER_LINK_TEXTS.rotate}
            disabled={share.busy}
            onPress={() => share.run(true)}
          />
        </>
      )}
    </>
  );
}
