#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Small values that outlast the program. A set is seen at once; save() and an orderly end write it. The file is
// readable by its owner alone, since it holds tokens.
namespace Runtime::Preferences {

int32_t whole(std::string_view key, int32_t otherwise = 0);
std::string text(std::string_view key, std::string_view otherwise = {});
void set(std::string_view key, int32_t value);
void set(std::string_view key, std::string_view value);
inline void set(std::string_view key, const char* value) { set(key, std::string_view(value)); }
bool has(std::string_view key);
void remove(std::string_view key);
void save();  // what can't be written now is a console error, and the next save tries again

}  // namespace Runtime::Preferences
