/*
 * Converts between XML text and trees of XmlElement, with a pugixml document in between. Parsing
 * walks that document depth first and copies names, attributes and text into strings, so the
 * result doesn't depend on it. Meanwhile the reader counts lines along the source text. Writing
 * builds a new document from the tree and saves it.
 */
#include "runtime/base/Xml.h"

#include <algorithm>
#include <pugixml.hpp>
#include <sstream>

#include "runtime/base/Error.h"

namespace Runtime {

namespace {

constexpr int DEEPEST_XML = 500;  // texts come from outside; deeper ones could exhaust the stack

class XmlReader {
public:
    explicit XmlReader(std::string_view text) : text(text) {}

    // Elements come in the order of the text, so the count goes on from the last.
    int lineAt(std::ptrdiff_t offset) {
        // The position only moves forward, so the text is scanned once for all elements together.
        // An offset behind it returns the current line.
        for (; at < std::min(static_cast<size_t>(offset), text.size()); ++at)
            if (text[at] == '\n') {
                ++line;
                lineStart = at + 1;
            }
        return line;
    }

    XmlElement element(const pugi::xml_node& node, int depth = 1) {
        // The root has depth 1, so 500 levels pass and the 501st raises.
        if (depth > DEEPEST_XML) throw FormatError("XML nested deeper than " + std::to_string(DEEPEST_XML) + " levels.");
        XmlElement result{.name = node.name(), .line = lineAt(node.offset_debug())};
        // lineAt has just moved to the name, and the children will move on, so the column is taken
        // now. It counts bytes: "<a>" at the start of a line gives 2.
        result.column = static_cast<int>(at - lineStart) + 1;
        for (const auto& attribute : node.attributes())
            result.attributes.emplace_back(attribute.name(), attribute.value());
        for (const auto& child : node.children()) {
            if (child.type() == pugi::node_element)
                result.children.push_back(element(child, depth + 1));
            else
                result.text += child.value();
        }
        return result;
    }

private:
    std::string_view text;
    size_t at = 0, lineStart = 0;
    int line = 1;
};

void append(pugi::xml_node parent, const XmlElement& element) {
    pugi::xml_node node = parent.append_child(element.name.c_str());
    for (const auto& [name, value] : element.attributes) node.append_attribute(name.c_str()).set_value(value.c_str());
    // Text goes before all children, whatever its place was in a parsed source.
    if (!element.text.empty()) node.append_child(pugi::node_pcdata).set_value(element.text.c_str());
    for (const XmlElement& child : element.children) append(node, child);
}

}  // namespace

XmlElement parseXml(std::string_view text) {
    pugi::xml_document document;
    const auto outcome = document.load_buffer(text.data(), text.size(), pugi::parse_default, pugi::encoding_utf8);
    XmlReader reader(text);
    if (!outcome)
        throw FormatError("Malformed XML at line " + std::to_string(reader.lineAt(outcome.offset)) + ": " +
                          outcome.description() + ".");
    return reader.element(document.document_element());
}

std::string toXml(const XmlElement& root) {
    pugi::xml_document document;
    pugi::xml_node declaration = document.append_child(pugi::node_declaration);
    declaration.append_attribute("version").set_value("1.0");
    declaration.append_attribute("encoding").set_value("utf-8");
    append(document, root);
    std::ostringstream out;
    document.save(out, "  ");
    return std::move(out).str();
}

}  // namespace Runtime
