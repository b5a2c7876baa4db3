/*
 * Turns the written form of a scene or template into a Blueprint, in two passes. The first adds
 * the objects depth first, merges in the templates they use and the changes under "set", and
 * gathers the written fields of each component in a draft. The second, Reader::plan, lets a sample
 * of each component describe its fields and resolves values and links, which needs all objects in
 * place. Each written field carries the Origin of its file, so that links and messages go by that
 * file. Mistakes are reported rather than thrown. readRecord uses the field planning alone, on a
 * record of the caller.
 */
#include "runtime/scene/BlueprintReader.h"

#include <algorithm>
#include <span>
#include <unordered_set>

#include "runtime/base/Console.h"
#include "runtime/scene/Blueprint.h"
#include "runtime/scene/Layers.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/World.h"

namespace Runtime {

namespace {

constexpr std::string_view RECTANGLE = "Runtime.Rectangle";
// It is also the parent of the upper objects, and childOf relies on its being -1 to begin the
// search at index 0.
constexpr int OUTSIDE = -1;  // above the upper objects of a file

// Which file a line stands in, and the object at which that file begins: "@/" leads there.
struct Origin {
    std::string file;
    int root = OUTSIDE;
};

struct Written {
    // Points into the written tree, which therefore has to outlive the planning.
    const Value* value = nullptr;
    const Origin* origin = nullptr;
    // Set when a described field takes the entry. What stays unset is reported as no such field.
    bool known = false;
};
using WrittenFields = OrderedMap<std::string, Written>;

struct PartDraft {
    std::string type;
    Factory<Component()>::Maker maker;
    const Origin* origin;
    std::unique_ptr<Component> sample;  // tells which fields there are, and where links may lead
    bool enabled = true;
    WrittenFields fields;
};

// A file may be used by many others, but what is wrong in it is said once.
std::unordered_set<std::string>& reported() {
    static std::unordered_set<std::string> all;
    return all;
}
// Empties the set, as a text that stays in it would not be reported again.
const OnClear forgetReported([] { reported().clear(); });

void reportOnce(const std::string& text) {
    if (reported().insert(text).second) Console::error(text);
}

std::string quote(std::string_view text) { return "\"" + std::string(text) + "\""; }

std::string kindOf(const Value& value) {
    return value.isText() ? quote(value.toText()) : std::string(value.kindName());
}

class Reader {
public:
    explicit Reader(Blueprint& blueprint) : blueprint(blueprint) {}

    void readScene(const std::string& file, const Value& written);
    void readTemplate(const std::string& file, const Value& written);

    void report(const Origin& origin, int object, std::string_view field, std::string_view text) const;
    Blueprint::Link resolve(const Written& written, const Value& link, int holder, const Fields::LinkMember& member,
                            std::string& problem);

private:
    const Origin& newOrigin(const std::string& file, int root) {
        // Drafts and written fields keep the address of an origin, so each is allocated by itself
        // and stays put while the list grows.
        return *origins.emplace_back(std::make_unique<Origin>(Origin{file, root}));
    }
    // Adding an object can move the others, so code that may add some goes by index and calls this
    // anew.
    Blueprint::Object& object(int index) const { return blueprint.objects[static_cast<size_t>(index)]; }
    std::vector<PartDraft>& partsOf(int index) { return drafts[static_cast<size_t>(index)]; }

    void addObject(const Value& written, const Origin& origin, int parent);
    void readObject(int index, const Value& written, const Origin& origin);
    void use(int index, const std::string& path, const Origin& origin);
    void readPlace(int index, const Value& place, const Origin& origin);
    void readParts(int index, const Value& parts, const Origin& origin);
    void overrideParts(int index, const Value& changes, const Origin& origin);
    PartDraft* addPart(int index, const std::string& type, const Origin& origin, bool first = false);
    PartDraft* findPart(int index, std::string_view type);
    void setFields(PartDraft& part, const Value& fields, int index, const Origin& origin);
    void plan();

    template <class T>
    void read(const Value& written, std::string_view key, T& member, int index, const Origin& origin);
    bool expect(bool (Value::*kind)() const, std::string_view what, const Value& value, std::string_view key, int index,
                const Origin& origin);
    void refuseOthers(const Value& written, std::span<const std::string_view> known, int index, const Origin& origin);

    int childOf(int parent, std::string_view name) const;
    std::optional<int> follow(std::string_view path, int from, const Origin& origin) const;
    std::string pathOf(int index, const Origin& origin) const;
    const Template* pieceOf(int index);
    bool leadsOut(int first) const;

    Blueprint& blueprint;
    // Runs parallel to blueprint.objects: addObject extends both together.
    std::vector<std::vector<PartDraft>> drafts;  // the parts of each object
    std::vector<std::unique_ptr<Origin>> origins;
    // The template files being read at this moment, the outermost first. use looks here for a
    // template that would contain itself.
    std::vector<std::string> usedNow;
};

// Reads the written fields of one component or record, in the order in which it describes them.
class PlannedFields final : public Fields {
public:
    PlannedFields(Reader& reader, int holder, std::string prefix)
        : reader(reader), holder(holder), prefix(std::move(prefix)) {}

    // Hands over the gathered fields by moving them out, so an instance serves for one plan.
    template <class Describe>
    std::vector<Blueprint::Field> plan(WrittenFields& written, Describe describe) {
        level(written, describe);
        return std::move(planned);
    }

private:
    void visit(std::string_view name, ValueMember& member) override {
        // An entry is added even for a field that isn't written. The plan has to name every
        // described field, or CopiedFields would lose its place.
        Blueprint::Field& field = planned.emplace_back(Blueprint::Field{.name = name});
        const Written* written = take(name);
        if (!written) return;
        field.value = member.read(*written->value);
        // This sets the described object itself: a sample for components, but the caller's own
        // record under readRecord, where it is the actual result.
        if (field.value)
            member.assign(field.value.get());
        else
            report(*written, name, "Expected " + member.expected() + ", not " + kindOf(*written->value) + ".");
    }

    void visit(std::string_view name, LinkMember& member, bool required) override {
        const size_t place = planned.size();
        planned.push_back({.name = name});
        const Written* written = take(name);
        if (!written || written->value->isNull()) {
            // Nothing written means no origin from the field, so the message goes by the file that
            // added the component.
            if (required) reader.report(*origin, holder, prefix + std::string(name), "It is required.");
            return;
        }
        std::vector<const Value*> links{written->value};
        if (member.isList()) {
            auto items = itemsOf(*written->value);
            if (!items) return report(*written, name, "Expected a list, not " + kindOf(*written->value) + ".");
            links = std::move(*items);
        }
        member.resize(links.size());
        for (size_t i = 0; i < links.size(); ++i) {
            std::string problem;
            // A link that fails still takes its slot, with no object in it. Of three links with a
            // bad second one, the copy gets three targets and the middle one is null.
            planned[place].links.push_back(reader.resolve(*written, *links[i], holder, member, problem));
            if (!problem.empty()) report(*written, name, problem);
            // The objects don't exist yet, so a template source is all that can be assigned now.
            member.assign(i, {.source = planned[place].links.back().source});
        }
        planned[place].given = true;
    }

    void visit(std::string_view name, RecordMember& member) override {
        // Kept as an index, because the inner fields are added to the same list and may move its
        // entries.
        const size_t place = planned.size();
        planned.push_back({.name = name});
        const Written* written = take(name);
        std::vector<const Value*> records;
        if (member.isList()) {
            if (!written) return;
            auto items = itemsOf(*written->value);
            if (!items) return report(*written, name, "Expected a list, not " + kindOf(*written->value) + ".");
            records = std::move(*items);
        } else {
            // A single record is described even when it isn't written, so that required links
            // inside it are still reported.
            records.push_back(written ? written->value : nullptr);
        }
        planned[place].given = true;
        planned[place].records = records.size();
        member.resize(records.size());
        for (size_t i = 0; i < records.size(); ++i) {
            WrittenFields fields;
            if (records[i] && !records[i]->isMap())
                report(*written, name, "Expected a map of fields, not " + kindOf(*records[i]) + ".");
            else if (records[i])
                for (const auto& [key, value] : records[i]->toMap()) fields.set(key, {&value, written->origin});
            const std::string outer = prefix;
            // Inner fields are reported by their full path: under "Menu.", the second record of a
            // list "rows" gets the prefix "Menu.rows[1].". It has to stay in place until level
            // returns, as level reports with it.
            prefix += std::string(name) + (member.isList() ? "[" + std::to_string(i) + "]." : ".");
            level(fields, [&](Fields& inner) { member.describe(i, inner); });
            prefix = outer;
        }
    }

    // Makes one map the place where take looks while its fields are described, then goes back to
    // the outer one. Entries that no field took are reported only afterwards, when every field has
    // had its turn.
    template <class Describe>
    void level(WrittenFields& written, Describe describe) {
        WrittenFields* const outer = std::exchange(fields, &written);
        describe(*this);
        fields = outer;
        for (const auto& [name, field] : written)
            if (!field.known) report(field, name, "There is no such field.");
    }

    const Written* take(std::string_view name) {
        Written* written = fields->get(std::string(name));
        if (written) written->known = true;
        return written;
    }

    void report(const Written& written, std::string_view name, std::string_view text) const {
        reader.report(*written.origin, holder, prefix + std::string(name), text);
    }

public:
    const Origin* origin = nullptr;  // for what isn't written at all

private:
    Reader& reader;
    int holder;
    std::string prefix;
    WrittenFields* fields = nullptr;
    std::vector<Blueprint::Field> planned;
};

void Reader::readScene(const std::string& file, const Value& written) {
    const Origin& origin = newOrigin(file, OUTSIDE);
    const Value* objects = written.get("objects");
    if (!objects || !objects->isList()) return report(origin, OUTSIDE, "objects", "A scene is a list of objects.");
    for (const Value& object : objects->toList()) addObject(object, origin, OUTSIDE);
    plan();
}

void Reader::readTemplate(const std::string& file, const Value& written) {
    // The file counts as in use from the start, so a template inside it that uses it again is
    // refused.
    usedNow.push_back(file);
    addObject(written, newOrigin(file, 0), OUTSIDE);
    plan();
}

// Appends the object and then everything below it, so a subtree is one unbroken stretch. If object
// 0 has the children 1 and 3, and 2 lies below 1, the ends are 4, 3, 3 and 4. While an object is
// being read its end is still 0, which childOf takes into account.
void Reader::addObject(const Value& written, const Origin& origin, int parent) {
    const int index = static_cast<int>(blueprint.objects.size());
    blueprint.objects.emplace_back().parent = parent;
    drafts.emplace_back();
    readObject(index, written, origin);
    object(index).end = static_cast<int>(blueprint.objects.size());
}

// Reads an object in layers. A used template is read into the same index first, and the object's
// own entries then replace its settings or add to its parts and children. "set" comes last,
// because its paths may lead to children that were only just added.
void Reader::readObject(int index, const Value& written, const Origin& origin) {
    static constexpr std::string_view KEYS[] = {"name", "tag", "layer", "active",   "survives", "place",
                                                "rect", "use", "parts", "children", "set"};
    if (!expect(&Value::isMap, "an object", written, "", index, origin)) return;
    read(written, "name", object(index).name, index, origin);  // errors in the used template name it
    if (const Value* used = written.get("use"); used && expect(&Value::isText, "a path", *used, "use", index, origin))
        use(index, used->toText(), origin);

    // Read a second time, since a used template may have put its own name there.
    read(written, "name", object(index).name, index, origin);
    read(written, "tag", object(index).tag, index, origin);
    read(written, "active", object(index).active, index, origin);
    read(written, "survives", object(index).survives, index, origin);
    if (std::string layer; written.get("layer")) {
        read(written, "layer", layer, index, origin);
        if (const auto number = Layers::named(layer))
            object(index).layer = *number;
        else
            report(origin, index, "layer", "There is no layer " + quote(layer) + ".");
    }
    if (const Value* place = written.get("place")) readPlace(index, *place, origin);
    if (const Value* rect = written.get("rect")) {
        PartDraft* rectangle = findPart(index, RECTANGLE);
        // Goes in front of the parts that are already there, whereas readParts appends.
        if (!rectangle) rectangle = addPart(index, std::string(RECTANGLE), origin, true);
        if (rectangle) setFields(*rectangle, *rect, index, origin);
    }
    if (const Value* parts = written.get("parts")) readParts(index, *parts, origin);
    if (const Value* children = written.get("children");
        children && expect(&Value::isList, "a list", *children, "children", index, origin))
        for (const Value& child : children->toList()) addObject(child, origin, index);
    if (const Value* changes = written.get("set")) overrideParts(index, *changes, origin);
    refuseOthers(written, KEYS, index, origin);
}

void Reader::use(int index, const std::string& path, const Origin& origin) {
    if (std::find(usedNow.begin(), usedNow.end(), path) != usedNow.end())
        return report(origin, index, "use", "The template " + quote(path) + " uses itself.");
    const Template* used = Resources::objectTemplate(path);
    if (!used) return report(origin, index, "use", "There is no template " + quote(path) + ".");
    usedNow.push_back(path);
    // The template's top object becomes this very object, so the new origin begins at this index
    // and "@/" in that file leads here.
    readObject(index, used->written(), newOrigin(path, index));
    // Only nesting is refused. Once read, the same template may be used again by a sibling.
    usedNow.pop_back();
}

void Reader::readPlace(int index, const Value& place, const Origin& origin) {
    static constexpr std::string_view KEYS[] = {"at", "turn", "scale"};
    if (!expect(&Value::isMap, "a map", place, "place", index, origin)) return;
    read(place, "at", object(index).position, index, origin);
    read(place, "turn", object(index).rotation, index, origin);
    read(place, "scale", object(index).scale, index, origin);
    refuseOthers(place, KEYS, index, origin);
}

void Reader::readParts(int index, const Value& parts, const Origin& origin) {
    if (!expect(&Value::isList, "a list", parts, "parts", index, origin)) return;
    for (const Value& written : parts.toList()) {
        const Value* type = written.get("type");
        if (!type || !type->isText()) {
            report(origin, index, "parts", "Each part needs its \"type\".");
            continue;
        }
        // The pointer is used at once, as adding another part to the object may invalidate it.
        if (PartDraft* part = addPart(index, type->toText(), origin)) setFields(*part, written, index, origin);
    }
}

PartDraft* Reader::addPart(int index, const std::string& type, const Origin& origin, bool first) {
    const auto maker = Factory<Component()>::find(type);
    if (!maker) {
        report(origin, index, type, "There is no such component.");
        return nullptr;
    }
    std::vector<PartDraft>& parts = partsOf(index);
    // The sample is made right away, because resolve asks the samples of any object which links
    // they fit.
    return &*parts.insert(first ? parts.begin() : parts.end(), PartDraft{type, maker, &origin, maker(), true, {}});
}

PartDraft* Reader::findPart(int index, std::string_view type) {
    for (PartDraft& part : partsOf(index))
        if (part.type == type) return &part;
    return nullptr;
}

// "set" changes what the used template says: {"Runtime.Button":{…}} on the object itself, "Title#Runtime.Text" on one
// below it, "Title#place" where that one is.
void Reader::overrideParts(int index, const Value& changes, const Origin& origin) {
    if (!expect(&Value::isMap, "a map", changes, "set", index, origin)) return;
    for (const auto& [key, fields] : changes.toMap()) {
        const size_t mark = key.rfind('#');
        const std::string path = mark == std::string::npos ? "" : key.substr(0, mark);
        // In "Title#Runtime.Text" the mark is at 5, so the path is "Title" and the type
        // "Runtime.Text". Without a mark, npos + 1 wraps round to 0: the whole key is the type,
        // and the empty path stays at this object.
        const auto type = std::string_view(key).substr(mark + 1);
        const auto holder = follow(path, index, origin);
        // A path with ".." can end above the upper objects, where there is nothing to change.
        const bool found = holder && *holder != OUTSIDE;
        PartDraft* part = found ? findPart(*holder, type) : nullptr;
        if (found && type == "place")
            readPlace(*holder, fields, origin);
        else if (part)
            setFields(*part, fields, index, origin);
        else
            report(origin, index, "set", "There is no component " + quote(key) + " to change.");
    }
}

// Stores the entries unread, each with the file it came from, since only the component knows their
// kinds. "enabled" belongs to the part itself and is read at once. "type" is passed over because
// readParts hands in the whole entry of the part.
void Reader::setFields(PartDraft& part, const Value& fields, int index, const Origin& origin) {
    if (!expect(&Value::isMap, "a map of fields", fields, part.type, index, origin)) return;
    for (const auto& [name, value] : fields.toMap())
        if (name == "enabled")
            read(fields, name, part.enabled, index, origin);
        else if (name != "type")
            part.fields.set(name, {&value, &origin});
}

// Must run after the last object is added: links are resolved by path among all objects and by the
// samples of their parts.
void Reader::plan() {
    for (size_t i = 0; i < drafts.size(); ++i)
        for (PartDraft& draft : drafts[i]) {
            PlannedFields fields(*this, static_cast<int>(i), draft.type + ".");
            fields.origin = draft.origin;
            Blueprint::Part part{draft.maker, draft.enabled,
                                 fields.plan(draft.fields, [&](Fields& inner) { draft.sample->describe(inner); })};
            // Planning ran even with nothing written, so that required links are reported. An
            // empty list then tells build to leave the component as made.
            if (draft.fields.empty()) part.fields.clear();
            blueprint.objects[i].parts.push_back(std::move(part));
        }
    // Needs the planned links of every part, and pieceOf may add pieces until the last of them is
    // resolved.
    for (const auto& piece : blueprint.pieces) piece->leadsOut = leadsOut(piece->object());
}

// Whether links below an object lead to others of the file, directly or by a piece in it.
bool Reader::leadsOut(int first) const {
    for (int i = first; i < object(first).end; ++i)
        for (const Blueprint::Part& part : object(i).parts)
            for (const Blueprint::Field& field : part.fields)
                for (const Blueprint::Link& link : field.links)
                    if (link.object >= 0 ? link.object < first || link.object >= object(first).end : !!link.source)
                        return true;
    return false;
}

template <class T>
void Reader::read(const Value& written, std::string_view key, T& member, int index, const Origin& origin) {
    const Value* value = written.get(key);
    // A missing key leaves the member alone, so it keeps its default or what a used template set.
    if (value && !readField(*value, member))
        report(origin, index, key, "Expected " + expectedKind<T>() + ", not " + kindOf(*value) + ".");
}

bool Reader::expect(bool (Value::*kind)() const, std::string_view what, const Value& value, std::string_view key,
                    int index, const Origin& origin) {
    if ((value.*kind)()) return true;
    report(origin, index, key, "Expected " + std::string(what) + ", not " + kindOf(value) + ".");
    return false;
}

void Reader::refuseOthers(const Value& written, std::span<const std::string_view> known, int index,
                          const Origin& origin) {
    for (const auto& entry : written.toMap())
        if (std::find(known.begin(), known.end(), entry.first) == known.end())
            report(origin, index, entry.first, "An object has no such entry.");
}

// Finds the first direct child of that name. An object still being read has no end yet, so the
// search then runs to the last object so far. Returns OUTSIDE when there is none.
int Reader::childOf(int parent, std::string_view name) const {
    const int end =
        parent == OUTSIDE || object(parent).end == 0 ? static_cast<int>(blueprint.objects.size()) : object(parent).end;
    for (int i = parent + 1; i < end; ++i)
        if (object(i).parent == parent && object(i).name == name) return i;
    return OUTSIDE;
}

// Walks a path from an object, or from the top of the file when it begins with "/". ".." from an
// upper object arrives at OUTSIDE, from where a name finds other upper objects: "../Title" leads
// to a sibling. One more ".." fails. The result may itself be OUTSIDE, so callers have to test for
// that as well.
std::optional<int> Reader::follow(std::string_view path, int from, const Origin& origin) const {
    int at = from;
    if (path.starts_with('/')) at = origin.root;
    for (const std::string_view step : split(path, '/')) {
        if (step.empty() || step == ".") continue;
        if (step == "..") {
            if (at == OUTSIDE) return std::nullopt;
            at = object(at).parent;
            continue;
        }
        at = childOf(at, step);
        if (at == OUTSIDE) return std::nullopt;
    }
    return at;
}

// Stops at the object where the file begins, so a message about a template names objects as that
// file knows them, not by where it is used.
std::string Reader::pathOf(int index, const Origin& origin) const {
    if (index == OUTSIDE) return {};
    const int parent = object(index).parent;
    if (index == origin.root || parent == OUTSIDE) return object(index).name;
    return pathOf(parent, origin) + "/" + object(index).name;
}

void Reader::report(const Origin& origin, int object, std::string_view field, std::string_view text) const {
    std::string line = origin.file;
    if (const std::string path = pathOf(object, origin); !path.empty()) line += ": " + path;
    if (!field.empty()) line.append(": ").append(field);
    // The line reads as file, object path, field and text, leaving out an empty path or field. Two
    // uses of a template usually give the same line, which is then said once.
    reportOnce(line.append(": ").append(text));
}

// Fields that name the same object share one piece. leadsOut is set for it only at the end of
// plan.
const Template* Reader::pieceOf(int index) {
    for (const auto& piece : blueprint.pieces)
        if (piece->object() == index) return piece.get();
    return blueprint.pieces.emplace_back(std::make_unique<Template>(blueprint, index)).get();
}

// Finds what a link leads to, by what the member accepts. "res:" names a template file and works
// for template members only, while "@" is a path among the objects. Relative paths start at the
// object that holds the component, even if the link was written under "set" further up. On failure
// it fills in problem and returns an empty link; the caller reports it.
Blueprint::Link Reader::resolve(const Written& written, const Value& link, int holder, const Fields::LinkMember& member,
                                std::string& problem) {
    using Leads = Fields::Leads;
    const std::string text = link.isText() ? link.toText() : "";
    if (member.leads() == Leads::ToTemplate && text.starts_with("res:")) {
        const Template* source = Resources::objectTemplate(text.substr(4));
        if (!source) problem = "There is no template " + quote(text.substr(4)) + ".";
        return {.source = source};
    }
    if (!text.starts_with('@')) {
        problem = "Expected a link such as \"@Panel/Title\", not " + kindOf(link) + ".";
        return {};
    }
    const size_t mark = text.find('#');
    // Cuts off the "@" and what follows the mark: in "@Panel/Title#Show" the mark is at 12, so 11
    // characters are taken, "Panel/Title".
    const auto target =
        follow(std::string_view(text).substr(1, mark == std::string::npos ? mark : mark - 1), holder, *written.origin);
    if (!target || *target == OUTSIDE) {
        problem = quote(text) + " leads to no object.";
        return {};
    }
    if (member.leads() == Leads::ToObject) return {.object = *target};
    if (member.leads() == Leads::ToTemplate) return {.source = pieceOf(*target)};

    const std::string call = mark == std::string::npos ? "" : text.substr(mark + 1);
    std::vector<PartDraft>& parts = partsOf(*target);
    // The first part that fits wins, and its position is stored. This holds in the copy because
    // build adds the components in the same order.
    for (size_t i = 0; i < parts.size(); ++i)
        if (member.leads() == Leads::ToCall ? !!describedCall(*parts[i].sample, call) : member.fits(*parts[i].sample))
            return {.object = *target, .component = static_cast<int>(i), .call = call};
    problem = member.leads() == Leads::ToCall ? "Nothing at " + quote(text) + " has such an operation."
                                              : quote(text) + " has no component " + member.expected() + ".";
    return {};
}

}  // namespace

std::unique_ptr<const Blueprint> readTemplate(const std::string& file, const Value& written) {
    auto blueprint = std::make_unique<Blueprint>();
    Reader(*blueprint).readTemplate(file, written);
    return blueprint;
}

std::unique_ptr<const Blueprint> readScene(const std::string& file, const Value& written) {
    auto blueprint = std::make_unique<Blueprint>();
    Reader(*blueprint).readScene(file, written);
    return blueprint;
}

// Fills a record directly: PlannedFields assigns each value as it is read, and the returned plan
// is dropped. Entries that are missing or of the wrong kind are not assigned.
void readRecord(const std::string& file, const Value& written, void* record, DescribeRecord describe) {
    // Without any objects, links by "@" are reported as leading nowhere; only "res:" templates can
    // be reached from a record.
    Blueprint nothing;
    Reader reader(nothing);
    const Origin origin{file};
    PlannedFields fields(reader, OUTSIDE, "");
    fields.origin = &origin;
    if (!written.isMap())
        return reader.report(origin, OUTSIDE, "", "Expected a map of fields, not " + kindOf(written) + ".");
    WrittenFields given;
    for (const auto& [name, value] : written.toMap()) given.set(name, {&value, &origin});
    fields.plan(given, [&](Fields& inner) { describe(record, inner); });
}

}  // namespace Runtime
