// Checks the version of Node.js. npm scripts use the one in node_modules; everything that can be started without npm imports this first.
if (Number.parseInt(process.versions.node, 10) < 24) {
  console.error(
    `Vazuzevu runs on Node.js 24, and this is ${process.version}. Start it through npm, which has the right one: npm start, npm test, or npx node and the file's name.`,
  );
  process.exit(1);
}
