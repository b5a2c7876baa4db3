#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "features/dao/DaoEncoder.h"
#include "protocol/Json.h"

namespace Korvath::Dao {

// Runs the work. What it raises is logged under `problem`, reported, and gives false.
bool Attempt(const std::string& problem, const std::function<void()>& work);

// A table's file in the player's data folder: two bytes that tell the encoding, then the packed document. A write
// replaces the whole file at once, so that a killed program leaves the old state or the new one.
class TableFile {
public:
    static constexpr const char* dbFolderName = "korv-db";

    TableFile(std::string name, const IDaoEncoder* encoder);

    const std::string& Name() const { return name; }
    const std::filesystem::path& Path() const { return path; }
    bool Exists() const;
    // A document that can't be parsed is reported, and answered by the one before it. False when neither can be.
    bool Load(const std::function<void(const std::string& json)>& parse) const;
    void Write(std::string_view json) const;
    void DropCopy() const;  // of the document before this one
    // Whether documents are written for people to read.
    static bool Indented();

private:
    const IDaoEncoder* encoder;
    std::string name;
    std::filesystem::path path;
};

// A header and rows that outlast the program. Rows are changed in memory; Persist makes that last. Nothing here raises:
// a table that can't be read begins anew, one that can't be written keeps its rows for the next time.
template <class H, class B>
class DaoTable {
public:
    DaoTable(std::string name, const IDaoEncoder* encoder) : file(std::move(name), encoder) {
        if (!file.Exists()) Wipe(true);
    }

    // The number of rows that are there afterwards.
    int Load() {
        const bool loaded = file.Load([this](const std::string& json) {
            H newHeader;
            std::vector<Shared<B>> rows;
            Quorvane::Serialization::readTableJson(json, newHeader, rows);
            header = std::move(newHeader);
            body = std::move(rows);
        });
        if (!loaded) Wipe(true);
        return RowCount();
    }

    void Persist() {
        stored = Attempt("Error persisting table " + file.Name() + ":", [this] {
            file.Write(Quorvane::Serialization::tableJson(header, body, TableFile::Indented()));
        });
    }
    bool IsStored() const { return stored; }  // false when the last write failed
    void DropCopy() const { file.DropCopy(); }

    void Wipe(bool persist) {
        header = H();
        body.clear();
        if (persist) Persist();
    }

    void Append(Shared<B> row) { body.push_back(std::move(row)); }
    int RowCount() const { return static_cast<int>(body.size()); }
    bool IsEmpty() const { return body.empty(); }
    Shared<B>& operator[](int row) { return body.at(static_cast<size_t>(row)); }
    std::vector<Shared<B>> ToArray() const { return body; }

    H header;
    std::vector<Shared<B>> body;

private:
    TableFile file;
    bool stored = true;
};

}  // namespace Korvath::Dao
