export { StaffDocumentScreen as default } from "@/staff/documents/StaffDocumentScreen";
