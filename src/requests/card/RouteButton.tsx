import { tell } from "@/device/dialogs";
import { openLink } from "@/device/links";
import type { RequestDetail } from "@/model/requestDetail";
import { routeUrl } from "@/staff/routeLinks";
import { PrimaryButton } from "@/ui/PrimaryButton";

export function RouteButton({ site }: { site: RequestDetail["site"] }) {
  const url = routeUrl(site);
  if (!url) return null;
  return (
    <PrimaryButton
      secondary
      role="link"
      title="Маршрут · Яндекс Карты"
      spoken={`Маршрут до объекта ${site.name}`}
      onPress={() => openLink(url).catch(() => tell("Не открылось", "Нет приложения для карт и браузера"))}
    />
  );
}
