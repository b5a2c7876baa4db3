#!/usr/bin/env python3
"""Turns schema files into C++ classes. docs/records.md tells how to write one.

    records.py OUTPUT FOLDER=SCHEMA_DIR...

Each SCHEMA_DIR/Items.schema becomes OUTPUT/FOLDER/Items.h and ItemsCodec.cpp, and ItemsNames.h, which declares the same
types for headers that only name them. The commands and structures of the folder "protocol" are listed in
OUTPUT/protocol/AllClasses.h, those with secrets in SecretCommands.h.
"""

import re
import sys
from dataclasses import dataclass, field
from pathlib import Path

PLAIN = {
    "bool": "bool", "byte": "uint8_t", "short": "int16_t", "int": "int32_t", "long": "int64_t", "long32": "int64_t",
    "float": "float", "double": "double", "text": "Text", "bytes": "Bytes", "json": "RawJson",
    "date": "::Runtime::Date",
}
SMALL = {"bool", "byte", "short", "int", "long", "long32", "float", "double", "date"}
MARKS = {"secret": "Secret", "quiet": "Quiet", "json": "Json", "computed": "", "local": ""}
KEYWORDS = set("""auto bool break case catch char class const continue default delete do double else enum explicit
    export extern false float for friend goto if inline int long mutable namespace new operator private protected
    public register return short signed sizeof static struct switch template this throw true try typedef typename
    union unsigned using virtual void volatile while""".split())
KINDS = {"record": "BasicStructure", "value": "BasicStructure", "command": "BasicCommand", "row": "Row"}
ANSWER_IDS = 1000
LIBRARY = "::Quorvane::Serialization::"
# The forms of a record: how its class overrides them, and what each calls.
FORMS = [
    ("std::string ToString() const", "text(*this)"),
    (f"char* writeJson({LIBRARY}JsonOut& out, char* at, bool lean) const", "writeJson(*this, out, at, lean)"),
    (f"void readJson({LIBRARY}JsonReader& reader)", "readJson(*this, reader)"),
]
BINARY_FORMS = FORMS + [
    ("size_t measureFields() const", "measure(*this)"),
    ("uint8_t* putFields(uint8_t* at) const", "put(*this, at)"),
    (f"void takeFields({LIBRARY}BinaryInput& in)", "take(*this, in)"),
]
ROW_FORMS = FORMS + [
    ("bool setField(std::string_view name, std::string_view text)", "setField(*this, name, text)"),
    ("void eachField(const std::function<void(std::string_view, std::string)>& visit) const",
     "eachField(*this, visit)"),
]


class SchemaError(Exception):
    pass


@dataclass
class Field:
    name: str
    type: str
    mark: str
    default: str
    comment: str
    place: str


@dataclass
class Type:
    kind: str
    name: str
    namespace: str
    file: "File"
    place: str
    comment: list
    id: int = 0
    bases: list = field(default_factory=list)
    fields: list = field(default_factory=list)
    code: list = field(default_factory=list)
    members: list = field(default_factory=list)

    @property
    def cpp(self):
        return "::" + "::".join(self.namespace.split(".") + [self.name])


@dataclass
class File:
    folder: str
    name: str
    includes: list = field(default_factory=list)
    declared: list = field(default_factory=list)
    types: list = field(default_factory=list)
    needs: set = field(default_factory=set)

    @property
    def header(self):
        return f"{self.folder}/{self.name}.h"


def fail(place, text):
    raise SchemaError(f"{place}: {text}")


def read_file(folder, path):
    file = File(folder, path.stem)
    namespace, current, above = "", None, []
    for number, line in enumerate(path.read_text(encoding="utf-8").splitlines(), 1):
        place = f"{path}:{number}"
        if line.startswith("  + "):
            if current is None or current.kind == "enum":
                fail(place, "a line of code belongs to a record")
            current.code += [f"// {text}" for text in above] + [line[4:]]
            above = []
            continue
        line, _, comment = re.sub(r"(^|\s)#\s?", "\0", line, count=1).partition("\0")
        words = line.split()
        if not words:
            above = above + [comment] if comment else []
            continue
        if line[0].isspace():
            if current is None:
                fail(place, "a field belongs to a record: begin one before it")
            if current.kind == "enum":
                read_members(current, words, place)
            else:
                member = read_field(words, comment, place)
                if member.name != "-" and any(member.name == other.name for other in current.fields):
                    fail(place, f"{current.name} has a field {member.name} already")
                current.fields.append(member)
        elif words[0] == "include" and len(words) == 2:
            file.includes.append(words[1])
        elif words[0] == "declare" and len(words) == 2:
            file.declared.append(words[1].rpartition("."))
        elif words[0] == "namespace" and len(words) == 2:
            namespace, current = words[1], None
        elif words[0] in KINDS or words[0] == "enum":
            if not namespace:
                fail(place, "write a namespace before the first type")
            current = read_head(words, namespace, file, above, place)
            file.types.append(current)
        else:
            fail(place, f'expected include, declare, namespace, enum, {", ".join(KINDS)} or an indented field')
        above = []
    return file


def read_head(words, namespace, file, comment, place):
    kind, rest = words[0], words[1:]
    number = int(rest.pop(0)) if kind == "command" and rest and rest[0].isdigit() else 0
    if not rest or (len(rest) > 1 and (rest[1] != ":" or len(rest) < 3)):
        fail(place, f'expected "{kind} Name" or "{kind} Name : Base, Base"')
    if number > 0x7FFF:
        fail(place, f"command id {number} doesn't fit its 15 bits: 32767 is the highest")
    bases = [base.rstrip(",") for base in rest[2:]]
    return Type(kind, rest[0], namespace, file, place, comment, number, bases)


def read_members(enum, words, place):
    for member in " ".join(words).split(","):
        parts = member.split()
        if not parts:
            continue
        if len(parts) > 2 or not re.fullmatch(r"-?\d+", (parts + ["0"])[1]):
            fail(place, f'{enum.name}: expected "NAME" or "NAME number", found "{member.strip()}"')
        value = int(parts[1]) if len(parts) > 1 else (enum.members[-1][1] + 1 if enum.members else 0)
        if any(value == known or parts[0] == name for name, known in enum.members):
            fail(place, f"{enum.name}: each name and each value stands once: {member.strip()}")
        enum.members.append((parts[0], value))


def read_field(words, comment, place):
    default = ""
    if "=" in words:
        at = words.index("=")
        words, default = words[:at], " ".join(words[at + 1:])
    if len(words) not in (2, 3) or (len(words) == 3 and words[2] not in MARKS):
        fail(place, f'expected "name type" and at most one of {", ".join(MARKS)}')
    return Field(words[0], words[1], words[2] if len(words) == 3 else "", default, comment, place)


class Schema:
    def __init__(self, files):
        self.files = files
        self.by_name = {}
        for type in (type for file in files for type in file.types):
            namesakes = self.by_name.setdefault(type.name, [])
            if any(type.namespace == other.namespace for other in namesakes):
                fail(type.place, f"{type.namespace} has a type {type.name} already")
            namesakes.append(type)

    def find(self, name, user):
        """The type meant by a simple name: the user's own namespace first; where that isn't enough, a longer name."""
        *path, simple = name.split(".")
        found = self.by_name.get(simple, [])
        if path:
            found = [type for type in found if f".{type.namespace}".endswith("." + ".".join(path))]
        for near in ("namespace", "file"):
            if len(found) > 1:
                found = [type for type in found if getattr(type, near) == getattr(user, near)] or found
        if len(found) > 1:
            found = [type for type in found if type.file.folder == user.file.folder] or found
        if len(found) > 1:
            fail(user.place, f"{name} exists twice: write " + " or ".join(f"{t.namespace}.{t.name}" for t in found))
        return found[0] if found else None

    def short(self, type, user):
        """A type's name as code in the user's namespace writes it."""
        if type.file is not user.file:
            user.file.needs.add(type.file.header)
        return type.name if type.namespace == user.namespace else type.cpp

    def cpp(self, text, user, place, foreign=False):
        if text in PLAIN:
            return PLAIN[text]
        if text.endswith("[]"):
            return f"List<{self.cpp(text[:-2], user, place)}>"
        if match := re.fullmatch(r"set<(.+)>", text):
            return f"Set<{self.key(match[1], user, place)}>"
        if match := re.fullmatch(r"map<([^,]+),(.+)>", text):
            return f"Map<{self.key(match[1], user, place)}, {self.cpp(match[2], user, place)}>"
        type = self.find(text, user)
        if type is None:
            if foreign:
                return text
            fail(place, f"unknown type {text}")
        name = self.short(type, user)
        return {"enum": name, "value": f"Slot<{name}>"}.get(type.kind, f"Shared<{name}>")

    def key(self, text, user, place):
        return "std::string" if text == "text" else self.cpp(text, user, place)

    def is_small(self, text, user):
        found = None if text in PLAIN or text[-1] in "]>" else self.find(text, user)
        return text in SMALL or (found is not None and found.kind == "enum")


def identifier(name):
    return name + "_" if name in KEYWORDS else name


def initial(schema, member, cpp, user):
    if not member.default:
        return "{}" if schema.is_small(member.type, user) else ""
    if member.default == "[]":
        return " = Empty{}"
    type = schema.find(member.type, user) if member.type not in PLAIN and member.type[-1] not in "]>" else None
    return "{" + (f"{cpp}::{member.default}" if type and type.kind == "enum" else member.default) + "}"


def comment_text(lines):
    return "".join(f"// {line}\n" for line in lines)


def enum_text(enum):
    members = "".join(f"    {identifier(name)} = {value},\n" for name, value in enum.members)
    rows = "".join(f'        {{{enum.name}::{identifier(name)}, "{name}"}},\n' for name, _ in enum.members)
    return (f"{comment_text(enum.comment)}enum class {enum.name} : int32_t {{\n{members}}};\n"
            f"constexpr auto enumRows({enum.name}) {{\n"
            f"    return std::to_array<::Runtime::EnumRow<{enum.name}>>({{\n{rows}    }});\n}}\n")


def accessors(schema, member, cpp, user):
    name, capital = identifier(member.name), member.name[0].upper() + member.name[1:]
    if cpp == "bool":
        yield f"bool is{capital}() const {{ return {name}; }}"
    elif schema.is_small(member.type, user):
        yield f"{cpp} get{capital}() const {{ return {name}; }}"
    else:
        yield f"const {cpp}& get{capital}() const {{ return {name}; }}"
    value = "value" if schema.is_small(member.type, user) else "std::move(value)"
    yield f"void set{capital}({cpp} value) {{ this->{name} = {value}; }}"


def visits(schema, record):
    if base := record_base(schema, record):
        yield f"{schema.short(base, record)}::fields(visit, r...);"
    for member in record.fields:
        cpp = schema.cpp(member.type, record, member.place, member.mark == "local")
        if member.mark == "local":
            continue
        if member.name == "-":
            yield f"visit.template reserved<{cpp}>();"
            continue
        mark = "Low32" if member.type == "long32" else MARKS.get(member.mark, "")
        mark = f"{LIBRARY}Mark::{mark}" if mark else ""
        key = f'"\\"{member.name}\\":"'
        if member.mark == "computed":
            yield f"visit.computed({LIBRARY}Field<>{{{key}}}, &{record.name}::{member.name}, r...);"
        else:
            yield f"visit({LIBRARY}Field<{mark}>{{{key}}}, r.{identifier(member.name)}...);"


def record_base(schema, record):
    found = schema.find(record.bases[0], record) if record.bases else None
    return found if found and found.kind != "enum" else None


def forms(schema, record):
    """The forms that no line of code in the schema, the record's own or its bases', takes into its own hands."""
    code, base = list(record.code), record_base(schema, record)
    while base:
        code, base = code + base.code, record_base(schema, base)
    all_forms = ROW_FORMS if record.kind == "row" else BINARY_FORMS
    by_hand = set(re.findall(r"\w+(?=\()", "\n".join(code)))
    return [(head, call) for head, call in all_forms if re.search(r"\w+(?=\()", head)[0] not in by_hand]


def is_plain(record):
    """A value that is of no other class needs no virtual table: it takes the room of its fields alone."""
    return record.kind == "value" and not record.bases


def record_text(schema, record):
    base = record_base(schema, record)
    root = schema.short(base, record) if base else LIBRARY + KINDS[record.kind]
    heads = " : " + ", ".join([root] + record.bases[1 if base else 0:]) if not is_plain(record) else ""
    override = " override" if heads else ""
    lines = [f"{comment_text(record.comment)}struct {record.name}{heads} {{"]
    if record.id:
        lines.append(f"    static constexpr int16_t COMMAND_ID = {record.id};\n")
    own = [member for member in record.fields if member.name != "-" and member.mark != "computed"]
    types = {member.name: schema.cpp(member.type, record, member.place, member.mark == "local") for member in own}
    for member in own:
        comment = f"  // {member.comment}" if member.comment else ""
        start = initial(schema, member, types[member.name], record)
        lines.append(f"    {types[member.name]} {identifier(member.name)}{start};{comment}")
    lines += [""] + [f"    {head}{override};" for head, _ in forms(schema, record)]
    lines += [""] + [f"    {code}" for code in record.code] if record.code else []
    if record.kind != "row" and own:
        lines.append("")
        lines += [f"    {line}" for member in own for line in accessors(schema, member, types[member.name], record)]
    body = list(visits(schema, record))
    unused = "" if body else "[[maybe_unused]] "
    lines += ["", "    template <class Visit, class... R>",
              f"    RECORD_INLINE static constexpr void fields({unused}Visit& visit, {unused}R&... r) {{"]
    lines += [f"        {line}" for line in body] + ["    }", "};"]
    if record.kind in ("record", "value") or record.id:
        form = "Command" if record.id else "Structure"
        lines.append(f"using {record.name}BinarySerializer = {LIBRARY}{form}BinarySerializer<{record.name}>;")
    return "\n".join(lines) + "\n"


def in_namespaces(types, text):
    """Each type's text, neighbours of one namespace under one roof."""
    out, open_name = [], ""
    for type in types:
        if type.namespace != open_name:
            if open_name:
                out.append("}\n")
            open_name = type.namespace
            out.append(f"namespace {open_name.replace('.', '::')} {{\n")
        out.append(text(type))
    return "\n".join(out + (["}\n"] if open_name else []))


def header_text(schema, file):
    enums = [type for type in file.types if type.kind == "enum"]
    records = [type for type in file.types if type.kind != "enum"]
    names = in_namespaces(records, lambda record: f"struct {record.name};")
    bodies = in_namespaces(records, lambda record: record_text(schema, record))
    includes = sorted({*file.includes, *file.needs, "protocol/Record.h" if records else "runtime/base/Enum.h"})
    declared = "".join(f"namespace {path.replace('.', '::')} {{\nclass {name};\n}}\n"
                       for path, _, name in file.declared)
    parts = [declared, in_namespaces(enums, enum_text), names, bodies]
    return "\n".join([f"// Made from {file.name}.schema by tools/records.py.", "#pragma once", ""] +
                     [f'#include "{name}"' for name in includes] + [""] + [part for part in parts if part])


def codec_text(schema, file):
    def bodies(record):
        method = re.compile(r"(?=\b\w+\()")
        return "".join(f"{method.sub(record.name + '::', head, count=1)} {{ return Codec::{call}; }}\n"
                       for head, call in forms(schema, record))

    records = [type for type in file.types if type.kind != "enum"]
    return "\n".join([f"// Made from {file.name}.schema by tools/records.py.", f'#include "{file.header}"', "",
                      '#include "protocol/Codec.h"', "", f"namespace Codec = {LIBRARY}Codec;", "",
                      in_namespaces(records, bodies)])


def is_a(schema, record, name):
    return record is not None and (record.name == name or is_a(schema, record_base(schema, record), name))


def check_answers(schema, files):
    """The game finds an answer by its number: with any other its player reads that the server can't be reached."""
    commands = [type for file in files for type in file.types if type.id]
    numbers = {command.name.replace("Request", "Response"): command.id + ANSWER_IDS
               for command in commands if is_a(schema, command, "AbstractRequest")}
    for answer in commands:
        if not is_a(schema, answer, "AbstractResponse") or answer.name == "ErrorResponse":  # which answers any request
            continue
        if answer.id not in numbers.values() or answer.id != numbers.get(answer.name, answer.id):
            fail(answer.place, f"{answer.name} needs the number of its request plus {ANSWER_IDS}")


def list_text(files):
    types = [type for file in files for type in file.types]
    commands = sorted((type for type in types if type.id), key=lambda type: type.id)
    structures = sorted((type for type in types if type.kind in ("record", "value")), key=lambda type: type.name)
    for first, second in zip(commands, commands[1:]):
        if first.id == second.id:
            fail(second.place, f"command id {second.id} belongs to {first.name} already")
    headers = [f'#include "{file.header}"' for file in files if any(type.kind != "enum" for type in file.types)]
    return "\n".join(["// Made from the schema files by tools/records.py.", "#pragma once", ""] + headers +
                     ["", "namespace Quorvane::Serialization {", "", "template <class... T>", "struct Classes {};", "",
                      "using AllCommands = Classes<", ",\n".join(f"    {type.cpp}" for type in commands) + ">;", "",
                      "using AllStructures = Classes<", ",\n".join(f"    {type.cpp}" for type in structures) + ">;",
                      "", "}", ""])


def names_text(file):
    """The names in an order of their own: a type that moves within its file changes nothing here."""
    def declaration(type):
        return f"enum class {type.name} : int32_t;" if type.kind == "enum" else f"struct {type.name};"

    types = sorted(file.types, key=lambda type: (type.namespace, type.name))
    return "\n".join([f"// Made from {file.name}.schema by tools/records.py.", "#pragma once", "", "#include <cstdint>", "",
                      in_namespaces(types, declaration)])


def has_secrets(schema, record, seen=()):
    """Whether a field of the record, of its bases or of a record inside it is secret."""
    if record is None or record.kind == "enum" or record in seen:
        return False
    inner = [schema.find(name, record) for member in record.fields if member.mark != "local"
             for name in re.findall(r"[\w.]+", member.type) if name not in PLAIN]
    return (any(member.mark == "secret" for member in record.fields) or
            any(has_secrets(schema, other, (*seen, record)) for other in [record_base(schema, record), *inner]))


def secrets_text(schema, files):
    ids = sorted(type.id for file in files for type in file.types if type.id and has_secrets(schema, type))
    return "\n".join(["// Made from the schema files by tools/records.py.", "#pragma once", "", "#include <cstdint>", "",
                      "namespace Quorvane::Serialization {", "",
                      "// Whether a command has a field that no log may show.",
                      "constexpr bool hasSecrets(int16_t commandId) {", "    switch (commandId) {"] +
                     [f"        case {id}:" for id in ids] +
                     ["            return true;"] * bool(ids) +
                     ["        default:", "            return false;", "    }", "}", "", "}", ""])


def write(path, text):
    """Leaves an unchanged file alone, so that what includes it isn't built again."""
    path.parent.mkdir(parents=True, exist_ok=True)
    if not path.exists() or path.read_text(encoding="utf-8") != text:
        path.write_text(text, encoding="utf-8")


def main(output, *folders):
    files = []
    for pair in folders:
        folder, source = pair.split("=", 1)
        files += [read_file(folder, path) for path in sorted(Path(source).glob("*.schema"))]
    schema = Schema(files)
    protocol = [file for file in files if file.folder == "protocol"]
    check_answers(schema, protocol)
    made = {"protocol/AllClasses.h": list_text(protocol), "protocol/SecretCommands.h": secrets_text(schema, protocol)}
    for file in files:
        made[file.header] = header_text(schema, file)
        made[f"{file.folder}/{file.name}Names.h"] = names_text(file)
        made[f"{file.folder}/{file.name}Codec.cpp"] = codec_text(schema, file)
    for path, text in made.items():
        write(Path(output, path), text)


if __name__ == "__main__":
    try:
        main(*sys.argv[1:])
    except SchemaError as error:
        sys.exit(str(error))
