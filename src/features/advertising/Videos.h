#pragma once

namespace Korvath::Advertising {

bool AreVideosShown();  // not after KORVATH_ADS=none

// Whether anything may be had for a video: not where the game shows none, except for who has paid to be spared them.
bool AreVideosOffered();

}  // namespace Korvath::Advertising
