#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Runtime {

// An XML element as it was written. Entities are decoded, external ones never loaded.
struct XmlElement {
    std::string name{};
    std::string text{};
    std::vector<std::pair<std::string, std::string>> attributes{};
    std::vector<XmlElement> children{};
    int line = 0, column = 0;  // where its name begins, from 1
};

// The root element. Malformed text raises FormatError with line and reason.
XmlElement parseXml(std::string_view text);
std::string toXml(const XmlElement& root);

}  // namespace Runtime
