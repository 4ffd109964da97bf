// Imported first by whatever can be started past npm, whose scripts run on the Node.js among the packages.
if (Number.parseInt(process.versions.node, 10) < 24) {
  console.error(
    `Vazuzevu runs on Node.js 24, and this is ${process.version}. Start it through npm, which has the right one: npm start, npm test, or npx node and the file's name.`,
  );
  process.exit(1);
}
