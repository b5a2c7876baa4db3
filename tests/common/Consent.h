#pragma once

#include "app/GdprService.h"
#include "runtime/system/Preferences.h"

// The question of the first start counts as answered. Call it before the first frame; scripts tap an answer instead.
inline void answerConsent() {
    using Korvath::Services::GdprService;
    Runtime::Preferences::set(GdprService::GdprServicePref, GdprService::DontShowGdpr);
}
