#pragma once

// Lets the unattended player enter a chapter again and again, each time as a newcomer with other chances, and tells how
// far it came:
//   korvath-tests --wins CHAPTER RUNS SEED [HERO]
int measureWins(int chapter, int runs, int seed, int hero);
