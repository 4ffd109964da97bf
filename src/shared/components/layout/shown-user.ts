import { studentName, studentPicture } from "~/lib/account/student.ts";
import { getUser } from "~/lib/session/session.ts";

/** The student's details that the sidebar shows. */
export const shownUser = () => ({
  name: studentName(),
  email: getUser()?.email ?? "",
  picture: studentPicture(),
});
