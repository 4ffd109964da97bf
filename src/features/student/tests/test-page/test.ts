import { getPlanSubjects } from "~/lib/account/user-stats.ts";
import { el, show } from "../../../../core/element.ts";
import { sideCards } from "./side-cards.ts";
import { testBuilder } from "./test-builder.ts";

const own = getPlanSubjects();
const subjects = own.length > 0 ? own : ["Mathematics", "English Language"];

show(el("main", { className: "page columns" }, testBuilder(subjects), sideCards(subjects)));
