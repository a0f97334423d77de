/*
 * Hosts the client form in a form screen; creating and cancelling both leave it.
 */
import { FormScreen } from "@/ui/FormScreen";
import { useLeave } from "@/ui/useLeave";
import { ClientForm } from "./ClientForm";

export function NewClientScreen() {
  const leave = useLeave();
  return <ClientForm holder={FormScreen} onCreated={leave} onCancel={leave} />;
}
