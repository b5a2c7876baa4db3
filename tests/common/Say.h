#pragma once

#include <gtest/gtest.h>

#include <string>

#include "runtime/base/Text.h"
#include "runtime/widgets/Localisation.h"

// Puts the texts of terms in place of their names in braces, so that a test holds whatever they read. Values behind a
// term fill what its text leaves open: say("{Lvl} 3: {Upgraded|12}")
inline std::string say(std::string text) {
    for (size_t end; (end = text.find('}')) != text.npos;) {
        const size_t begin = text.rfind('{', end);
        const std::string inside = text.substr(begin + 1, end - begin - 1);
        const auto parts = Runtime::split(inside, '|');
        EXPECT_TRUE(Runtime::Localisation::has(parts[0])) << "No text for " << parts[0];
        std::string told = Runtime::Localisation::translate(parts[0]);
        for (size_t i = 1; i < parts.size(); ++i) {
            const size_t open = told.find('{');
            told.replace(open, told.find('}') - open + 1, parts[i]);
        }
        text.replace(begin, end - begin + 1, told);
    }
    return text;
}
