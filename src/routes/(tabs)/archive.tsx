export { ArchiveScreen as default } from "@/requests/ArchiveScreen";
