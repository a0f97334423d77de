import { Lines } from "@/ui/Lines";

/** What stands in place of a list of lots. */
export const LotNote = ({ text }: { text: string }) => <Lines of={[{ text, kind: "secondary" }]} />;
