import { router } from "expo-router";
import { PrimaryButton } from "@/ui/PrimaryButton";

/** The way to a new request for a breakdown that came back under warranty. */
export function RepeatUnderWarranty({ requestId }: { requestId: string }) {
  return (
    <PrimaryButton
      secondary
      title="Заявка по повторной поломке"
      onPress={() => router.push({ pathname: "/request/new", params: { repeat: requestId, warranty: "1" } })}
    />
  );
}
