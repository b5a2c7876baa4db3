#include <benchmark/benchmark.h>

#include "data/DataProvider.h"
#include "runtime/Files.h"

// All worksheets from their files, as at each start.
static void loadWorksheets(benchmark::State& state) {
    for (auto _ : state) {
        DataProvider data;
        data.eachSheet([&]<class T>(std::string_view name, std::deque<T>&) {
            data.LoadXml<T>(Runtime::Files::readText(DataProvider::GetConfigFilePath(KORVATH_ASSETS, name)));
        });
        benchmark::DoNotOptimize(data.WeaponResources.size());
    }
}
BENCHMARK(loadWorksheets)->Unit(benchmark::kMillisecond);
