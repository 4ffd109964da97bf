import { el, show } from "../../../../core/element.ts";
import { ownSubjects } from "../../../../shared/services/own-subjects.ts";
import { sideCards } from "./side-cards.ts";
import { testBuilder } from "./test-builder.ts";

const subjects = ownSubjects();

show(el("main", { className: "page columns" }, testBuilder(subjects), sideCards(subjects)));
