#pragma once

// Lets one player come from an empty folder to the last chapter's victory, against a game server of his own, and tells
// a line about each chapter:
//   korvath-tests --career HERO SEED
int playCareer(int hero, int seed);
