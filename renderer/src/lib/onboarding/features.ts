/* Pictures for the welcome screens, drawn as cells of an answer sheet: "#" is pencil, "o" is yellow. */

/** The logo: two shaded lines that form a V and a tick. */
export const TICK = `
  .......#
  .......#
  ......#.
  .o....#.
  .o...#..
  ..o..#..
  ..o.#...
  ...o#...`;

/** The features shown on the welcome screens, in order. */
export const FEATURES = [
  {
    title: "Offline-First Design",
    line: "Study anywhere, anytime - even without internet connection.",
    picture: `
      ........
      .######.
      .#....#.
      .#.oo.#.
      .#....#.
      .######.
      ########
      ........`,
  },
  {
    title: "Realistic CBT",
    line: "Practice in an environment that mirrors actual exam conditions.",
    picture: `
      ..####..
      .#....#.
      #...o..#
      #...o..#
      #...ooo#
      #......#
      .#....#.
      ..####..`,
  },
  {
    title: "Verified Questions",
    line: "Thousands of past questions with detailed explanations.",
    picture: TICK,
  },
  {
    title: "Ruvad Analytics",
    line: "Track your progress and identify weak topics instantly.",
    picture: `
      .......#
      .......#
      ....#..#
      ....#..#
      .#..#..#
      .#..#..#
      .#..#..#
      oooooooo`,
  },
  {
    title: "Adaptive Learning",
    line: "Get focused study plans based on your performance.",
    picture: `
      ....oooo
      .....ooo
      ....#.oo
      ...#...o
      ###.....
      #.......
      #.......
      #.......`,
  },
] as const;
