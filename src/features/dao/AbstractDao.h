#pragma once

#include <memory>

#include "features/dao/DaoTable.h"
#include "runtime/base/TypeName.h"

namespace Korvath::Dao {

// Gives one table to the game. The file is read when somebody first asks for a row or the header.
template <class H, class B>
class AbstractDao {
public:
    static inline const IDaoEncoder* const ENCODER = &GZipEncoder::INSTANCE;

    virtual ~AbstractDao() = default;

    virtual const char* TableName() const = 0;
    virtual void Load() {
        Attempt("Error loading " + SimpleName(), [this] { ReadTable(); });
    }
    virtual void Append(Shared<B> row) { Body().push_back(std::move(row)); }
    // Empties the table, and its file too when asked to.
    virtual void Wipe(bool persist) = 0;
    virtual void Persist() {
        if (table) table->Persist();
    }
    // Writes again what the disk didn't take. Whether the file holds everything now.
    bool Store() {
        if (!Table().IsStored()) Persist();
        return Table().IsStored();
    }

    DaoTable<H, B>& Table() {
        if (!table) {
            MakeTable();
            Load();
        }
        return *table;
    }
    H& Header() { return Table().header; }
    std::vector<Shared<B>>& Body() { return Table().body; }
    int RowCount() { return Table().RowCount(); }
    Shared<B>& operator[](int row) { return Table()[row]; }

protected:
    // Loads the rows without the game's own reaction to them.
    int ReadTable() { return MakeTable().Load(); }
    // A table that holds a single thing: more than one row is nobody's doing.
    void LoadSingleRow() {
        if (ReadTable() > 1) Wipe(true);
    }
    std::string SimpleName() const { return Runtime::simpleTypeName(typeid(*this)); }

private:
    DaoTable<H, B>& MakeTable() {
        if (!table) table = std::make_unique<DaoTable<H, B>>(TableName(), ENCODER);
        return *table;
    }

    std::unique_ptr<DaoTable<H, B>> table;
};

}  // namespace Korvath::Dao
