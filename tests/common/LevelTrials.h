#pragma once

// Plays each level of a chapter until its door opens. Returns how many don't end.
int playLevels(int chapter, int seed, int hero);
