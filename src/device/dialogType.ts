export interface Question {
  title: string;
  text?: string;
  yes: string;
  no?: string;
  destructive?: boolean;
}
