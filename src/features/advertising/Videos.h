#pragma once

namespace Korvath::Advertising {

bool AreVideosShown();   // not after KORVATH_ADS=none
bool AreVideosSpared();  // to a player who has paid for it

// Whether anything may be had for a video: not where the game shows none, except for who is spared them.
bool AreVideosOffered();

}  // namespace Korvath::Advertising
