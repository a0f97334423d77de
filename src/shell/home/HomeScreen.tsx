/*
 * Chooses the home screen by the user's abilities, operator or staff, and draws nothing without a
 * user.
 */
import { useSession } from "@/core/session";
import { abilitiesOf } from "@/model/account/rights";
import { OperatorHome } from "./OperatorHome";
import { StaffHome } from "./StaffHome";

export function HomeScreen() {
  const { user } = useSession();
  if (!user) return null;
  return abilitiesOf(user).operator ? <OperatorHome /> : <StaffHome />;
}
