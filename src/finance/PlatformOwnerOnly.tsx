import type { ReactNode } from "react";
import { useSession } from "@/core/session";
import { Lines } from "@/ui/Lines";
import { Screen } from "@/ui/Screen";

/** What stands in it reads nothing for anybody else. */
export function PlatformOwnerOnly({ children }: { children: ReactNode }) {
  if (useSession().user?.platformAdmin) return children;
  return (
    <Screen>
      <Lines of={["Раздел доступен владельцу платформы"]} />
    </Screen>
  );
}
