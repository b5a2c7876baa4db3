/*
 * Loads the design data from XML files into the provider's typed sheets. The constructor notes the
 * worksheet name of each record type; LoadDataFromFiles goes through these names, reads the file
 * of each and passes its text to LoadXml, which picks the sheet by record type. A single instance
 * is shared through a reference in this file.
 */
#include "data/DataProvider.h"

#include "data/SerializeUtils.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Files.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/SceneObject.h"

namespace {

Runtime::Ref<DataProvider> instance;

// An exception_ptr can't be looked into directly, so the cause is thrown again and caught to get
// its text.
std::string causeText(const Runtime::Error& error) {
    if (!error.cause()) return {};
    try {
        std::rethrow_exception(error.cause());
    } catch (const std::exception& cause) {
        return Runtime::errorText(cause);
    }
}

}  // namespace

DataProvider::DataProvider() {
    // The rows are passed only to supply T. A type_info lasts until the program ends, so its
    // address can serve as the key.
    eachSheet(
        [this]<class T>(std::string_view name, Sheet<T>&) { DependenceDictionary.set(&typeid(T), std::string(name)); });
}

Runtime::Ref<DataProvider> DataProvider::Instance() { return instance; }

void DataProvider::SetInstance(DataProvider* provider) { instance = provider; }

// A later component removes itself and leaves the first one in place.
void DataProvider::onCreated() {
    if (instance)
        object().destroy(*this);
    else
        Init();
}

void DataProvider::LoadDataFromFiles() {
    for (const auto& [record, worksheet] : DependenceDictionary) {
        const std::string xml = Runtime::Files::readText(GetConfigFilePath(worksheet));
        try {
            // Caught for each sheet, so one that can't be read doesn't keep the following ones
            // from loading.
            LoadXml(*record, xml);
        } catch (const Runtime::Error& error) {
            Runtime::Console::error("[DataProvider] LoadDataFromFiles :: Can't load xml data for {0}\r\n{1}",
                                    Runtime::typeName(*record), causeText(error));
        }
    }
}

void DataProvider::LoadXml(const std::type_info& record, std::string_view xml) {
    eachSheet([&]<class T>(std::string_view, Sheet<T>& rows) {
        if (typeid(T) != record) return;
        // Assigned only once the whole text has been read, so an error leaves the old rows
        // untouched. Success replaces them, and pointers to the old rows end there.
        rows = SerializeUtils::DeserializeFromString<T>(xml);
        if constexpr (std::is_same_v<T, Korvath::Resources::ABTestResource>)
            std::erase_if(rows, [](const T& test) { return !test.enabled; });
    });
}

std::filesystem::path DataProvider::GetConfigFilePath(std::string_view worksheet) {
    return GetConfigFilePath(Runtime::Resources::folder(), worksheet);
}

std::filesystem::path DataProvider::GetConfigFilePath(const std::filesystem::path& folder, std::string_view worksheet) {
    // "Weapons" leads to "WeaponsConfig.xml".
    return folder.string() + "/Data/Generated/Configs/" + std::string(worksheet) + "Config.xml";
}

template struct Runtime::Registered<DataProvider>;
