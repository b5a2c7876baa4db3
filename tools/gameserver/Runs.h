#pragma once

#include "gameserver/Players.h"

namespace GameServer {

// Out of one that he has finished, if there is another. Chapters may come after he was through with the last.
void EnterNextChapter(UserProfileStructure& profile);

// What a played chapter does to the profile. One that was counted before does nothing.
void Count(Player& player, ChapterRun run);

bool HasWon(const ChapterRun& run);        // the whole chapter
int32_t PlayedTime(const Player& player);  // in all runs, in seconds
// Since his latest victory in the player's chapter. Who leaves a run doesn't fall.
int32_t FallsInARow(const Player& player);
// How many stages the latest runs of the player's chapter reached, oldest first. The game helps whoever stays below his
// best, so one who falls to the same boss again is said to have come one stage less far.
std::vector<int32_t> StagesHistory(const Player& player);
Runtime::OrderedMap<int32_t, int32_t> Repeats(const Player& player);

}  // namespace GameServer
