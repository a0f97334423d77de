import { Screen } from "@/ui/Screen";
import { useLeave } from "@/ui/useLeave";
import { ClientForm } from "./ClientForm";

export function NewClientScreen() {
  const leave = useLeave();
  return (
    <Screen>
      <ClientForm onCreated={leave} onCancel={leave} />
    </Screen>
  );
}
