import { router } from "expo-router";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { cardLinks } from "./cardLinkRules";
import type { CardView } from "./cardView";

export function CardLinks(view: CardView) {
  return cardLinks(view).map(({ title, to }) => (
    <PrimaryButton key={title} secondary title={title} onPress={() => router.push(to(view.request))} />
  ));
}
