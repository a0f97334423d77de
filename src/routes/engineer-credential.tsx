export { EngineerCredentialScreen as default } from "@/staff/credentials/EngineerCredentialScreen";
