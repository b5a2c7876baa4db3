/*
 * Gathers entries in lists by name while recording is on.
 */
#include "runtime/base/Recording.h"

#include <string>

namespace Runtime::Recording {
namespace {

bool keeping = false;
OrderedMap<std::string, Value::List> kept;

}  // namespace

void keep(bool keep) { keeping = keep; }

void add(std::string_view what, Value entry) {
    if (keeping) kept[std::string(what)].push_back(std::move(entry));
}

// Creates the list if there is none, and so makes asked() true for this name while recording is
// on, until clear().
const Value::List& entries(std::string_view what) { return kept[std::string(what)]; }

bool asked(std::string_view what) { return keeping && kept.contains(std::string(what)); }

void clear() { kept.clear(); }

}  // namespace Runtime::Recording
