/*
 * Reads and writes a table's file as a two-byte encoding mark followed by the document. Load
 * strips the mark, unpacks the rest and hands the text to the caller's parser; Write builds the
 * same layout in memory before it touches the disk. Load ends its errors in Attempt and answers
 * false, whereas Write lets them out, so its caller has to catch them.
 */
#include "features/dao/DaoTable.h"

#include "common/MobileLogger.h"
#include "network/DiskNotice.h"
#include "runtime/base/Error.h"
#include "runtime/base/Files.h"
#include "runtime/system/App.h"
#include "runtime/system/Device.h"
#include "services/DebugUtils.h"
#include "services/GameRegister.h"

namespace Korvath::Dao {

namespace Files = Runtime::Files;

namespace {

constexpr size_t MARK = 2;

std::string Unpacked(Runtime::BytesView content, const IDaoEncoder* encoder) {
    if (content.size() < MARK) throw Runtime::EndOfStreamError("The file ends before its second byte.");
    // The low byte comes first: bytes 1 and 0 give 1, which is GZIP. Write must keep the same
    // order.
    const auto encoding = static_cast<Encodings>(static_cast<int16_t>(content[0] | content[1] << 8));
    const Runtime::BytesView payload = content.subspan(MARK);
    if (encoding == Encodings::NONE) return std::string(Runtime::asText(payload));
    if (!encoder) throw Runtime::ArgumentError("Encoder " + std::to_string(static_cast<int>(encoding)) + " required");
    return std::string(Runtime::asText(encoder->Decode(encoding, payload)));
}

void Report(const std::string& problem, const std::exception& error) {
    Quorvane::Logging::MobileLogger::logError(problem, error, true);
    Utils::DebugUtils::reportBug(error, false);
}

}  // namespace

// Only exceptions derived from std::exception end here; others pass through to the caller.
bool Attempt(const std::string& problem, const std::function<void()>& work) {
    try {
        work();
        return true;
    } catch (const std::exception& error) {
        Report(problem, error);
        return false;
    }
}

TableFile::TableFile(std::string tableName, const IDaoEncoder* encoder)
    : encoder(encoder), name(std::move(tableName)), path(Runtime::Device::dataFolder() / dbFolderName / name) {}

bool TableFile::Exists() const { return Files::isKept(path); }

bool TableFile::Load(const std::function<void(const std::string& json)>& parse) const {
    const std::string problem = "Error loading table " + name + ":";
    return Attempt(problem, [&] {
        // Unpacking and parsing both run inside the callback, so that damage found by either
        // counts against this document and the one before it can be tried.
        Files::readKept(
            path, [&](Runtime::BytesView content) { parse(Unpacked(content, encoder)); },
            [&](const std::exception& damage) { Report(problem, damage); });
    });
}

void TableFile::Write(std::string_view json) const {
    const auto encoding = static_cast<uint16_t>(encoder ? encoder->GetEncoding() : Encodings::NONE);
    Runtime::Bytes content{static_cast<uint8_t>(encoding), static_cast<uint8_t>(encoding >> 8)};
    const auto append = [&](Runtime::BytesView payload) {
        content.insert(content.end(), payload.begin(), payload.end());
    };
    // Without an encoder the mark is 0 and the text follows unpacked, which Unpacked reads without
    // an encoder too.
    encoder ? append(encoder->Encode(Runtime::asBytes(json))) : append(Runtime::asBytes(json));
    try {
        Files::makeFolders(path.parent_path());
        Files::replace(path, content, {.keep = true});
    } catch (const Runtime::FileError&) {
        // The error is raised again after the notice, because DaoTable::Persist needs it to mark
        // the table as not stored.
        GameRegister::Get<Network::DiskNotice>()->Suspect();
        throw;
    }
}

void TableFile::DropCopy() const { Files::dropBefore(path); }

bool TableFile::Indented() { return Runtime::Application::developmentBuild(); }

}  // namespace Korvath::Dao
