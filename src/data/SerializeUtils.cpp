/*
 * Turns rows into XML and back through the named fields of Row, so nothing here depends on a
 * concrete record type. Writing builds a tree of elements and prints it; reading parses the whole
 * text first and then fills one row after another, each obtained from the caller. Unknown names
 * are logged and skipped, while a wrong root or a malformed value ends the reading with an error.
 */
#include "data/SerializeUtils.h"

#include "runtime/base/Console.h"
#include "runtime/base/Text.h"
#include "runtime/base/Xml.h"

using Quorvane::Serialization::Row;
using Runtime::XmlElement;

namespace SerializeUtils {

namespace {

// Meant for the log: an element's own text comes first and its children after it, and attributes
// are dropped, so the result isn't an exact copy of the source.
std::string innerXml(const XmlElement& element) {
    std::string text = element.text;
    for (const XmlElement& child : element.children)
        text += Runtime::format("<{0}>{1}</{0}>", child.name, innerXml(child));
    return text;
}

void logUnknown(const XmlElement& element, std::string_view object, const std::string& record) {
    for (const std::string& line :
         {std::string("Unknown Element"), Runtime::format("\t{0} {1}", element.name, innerXml(element)),
          Runtime::format("\t LineNumber: {0}", element.line), Runtime::format("\t LinePosition: {0}", element.column),
          std::string(object), "Worksheet of " + record})
        Runtime::Console::info(line);
}

void logUnknownAttributes(const XmlElement& element) {
    // Attributes that begin with xmlns declare namespaces and carry no data, so they aren't
    // reported.
    for (const auto& [name, value] : element.attributes)
        if (!name.starts_with("xmlns"))
            Runtime::Console::error("Unknown attribute! line: {0} pos: {1}", element.line, element.column);
}

void readRow(const XmlElement& element, Row& row, const std::string& record) {
    logUnknownAttributes(element);
    // Whitespace between the fields is just layout. Other text is reported, but the row's fields
    // are still read.
    if (!Runtime::trim(element.text).empty())
        Runtime::Console::error("Unknown node! line:{0} pos:{1}", element.line, element.column);
    for (const XmlElement& field : element.children)
        if (!row.setField(field.name, field.text)) logUnknown(field, row.ToString(), record);
}

}  // namespace

std::string toXml(const std::string& record, const std::vector<const Row*>& rows) {
    XmlElement root{.name = "ArrayOf" + record};
    for (const Row* row : rows) {
        // The reference stays valid while the fields are added, because root.children doesn't grow
        // again until the next row.
        XmlElement& element = root.children.emplace_back(XmlElement{.name = record});
        row->eachField([&](std::string_view name, std::string text) {
            element.children.push_back({.name = std::string(name), .text = std::move(text)});
        });
    }
    return Runtime::toXml(root);
}

void readXml(std::string_view xml, const std::string& record, const std::function<Row&()>& addRow) {
    // Lets rows arrive with their tags escaped. It applies to field values too, so a value must
    // not contain an escaped angle bracket: it would reach the parser as markup.
    const std::string text = Runtime::replaceAll(Runtime::replaceAll(xml, "&lt;", "<"), "&gt;", ">");
    // These stand until the first row is reached, so a parse error or a wrong root is reported at
    // (0, 0) in "the document".
    int line = 0, column = 0;
    std::string place = "the document";
    try {
        const XmlElement root = Runtime::parseXml(text);
        if (root.name != "ArrayOf" + record)
            throw Runtime::FormatError(Runtime::format("Expected <ArrayOf{0}>, found <{1}>.", record, root.name));
        logUnknownAttributes(root);
        int number = 0;
        for (const XmlElement& element : root.children) {
            // Position and place are set before the row is read, so that the handler below can
            // name it. Unknown elements count as well: a bad field in the third child is reported
            // as "row 3".
            line = element.line;
            column = element.column;
            place = Runtime::format("row {0}", ++number);
            // addRow is called only for a matching element, so an unknown one leaves no empty row
            // behind.
            element.name == record ? readRow(element, addRow(), record) : logUnknown(element, root.name, record);
        }
    } catch (const Runtime::FormatError& error) {
        throw Runtime::InvalidOperationError(
            Runtime::format("There is an error in XML document ({0}, {1}).", line, column),
            std::make_exception_ptr(Runtime::FormatError(Runtime::format("{0}, {1}", place, error.message()))));
    }
}

}  // namespace SerializeUtils
