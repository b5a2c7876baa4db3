#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "runtime/base/Text.h"

namespace Runtime::Localisation {

std::string translate(std::string_view term);                      // a missing term gives the term itself
std::string translate(std::string_view term, TextArgument count);  // which stands at "{count}"
bool has(std::string_view term);
std::vector<std::string> languages();  // in the order of the table's columns
bool hasLanguage(std::string_view language);
const std::string& language();
void setLanguage(std::string_view language);
std::string languageCode();  // "en" when unknown

}  // namespace Runtime::Localisation
