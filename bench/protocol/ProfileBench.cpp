/*
 * Measures how fast a large profile is written and read, in binary form and as JSON. All four
 * benchmarks take the same profile from fullProfile(), which is built without chance, so their
 * times can be compared. The bytes handled are reported too, which lets the library give a
 * throughput.
 */
#include <benchmark/benchmark.h>

#include "common/ChannelBuffer.h"
#include "common/ConsoleLogger.h"
#include "protocol/Deserialization.h"
#include "protocol/Json.h"
#include "protocol/Profile.h"

namespace {

using namespace Generated;
using Generated::Korvath::Messages::Structures::AdsAndOffersStructure;
using Generated::Korvath::Messages::Structures::HeroStructure;
using Generated::Korvath::Messages::Structures::UserProfileStructure;
using Generated::Korvath::Model::EquipmentItem;
using Generated::Korvath::Model::ItemProperty;
using ::Korvath::Common::CurrencyType;
using Quorvane::Ported::Buffers::DynamicChannelBufferBE;

// Everything follows from the number, so that each run gets the same items. Number 7 gives type
// 8001, level 7 and three properties, with 1, 2 and 3 as their first values. The pattern repeats
// after 60 numbers, so 500 items hold equal ones, each an object of its own.
Shared<EquipmentItem> item(int number) {
    auto made =
        makeShared<EquipmentItem>(static_cast<CurrencyType>(8000 + number % 6), static_cast<int16_t>(number % 60));
    std::vector<Slot<ItemProperty>> props;
    for (int i = 0; i < number % 4; ++i) props.emplace_back(ItemProperty(static_cast<int16_t>(i + 1), 150));
    // Set even when the list is empty, as for the numbers that 4 divides.
    made->props = props;
    return made;
}

// Two dressed heroes and 500 items in the backpack.
UserProfileStructure fullProfile() {
    UserProfileStructure profile;
    profile.id = 1234567;
    profile.coins = 987654;
    profile.abGroup = "test.A";
    profile.heroes = Empty{};
    for (int id : {1, 2}) {
        auto hero = makeShared<HeroStructure>();
        hero->id = id;
        // Both heroes wear equal items, numbers 0 to 5, made separately for each.
        for (int slot = 0; slot < 6; ++slot) hero->equipment.push_back(item(slot));
        profile.heroes.push_back(hero);
    }
    for (int i = 0; i < 500; ++i) profile.backpack.push_back(item(i));
    for (int i = 0; i < 12; ++i) {
        profile.talents.push_back({{static_cast<::Korvath::Common::TalentType>(i + 1), 5}});
        profile.stageRewards.insert(i);
    }
    profile.adsAndOffersStructure = makeShared<AdsAndOffersStructure>();
    profile.adsAndOffersStructure->offerPayments = {{"rate.app.reward.1", 1}, {"offer.weekly.3", 2}};
    return profile;
}

void writeBinary(benchmark::State& state) {
    const auto profile = fullProfile();
    DynamicChannelBufferBE buffer(512);
    for (auto _ : state) {
        // Without this each record would be appended to the last and the buffer would grow with
        // the iterations. It also makes writerIndex() after the loop the size of a single record.
        buffer.clear();
        profile.writeFields(buffer);
    }
    state.SetBytesProcessed(state.iterations() * buffer.writerIndex());
}
BENCHMARK(writeBinary)->Name("Profile/write/binary")->Unit(benchmark::kMicrosecond);

void readBinary(benchmark::State& state) {
    DynamicChannelBufferBE buffer(512);
    fullProfile().writeFields(buffer);
    Quorvane::Logging::ConsoleLogger logger;
    for (auto _ : state) {
        // Reading has moved the index to the end of the record, so it goes back to the start for
        // the next round. The profile is made anew, so that no field is left over from the round
        // before.
        buffer.readerIndex(0);
        const auto profile = makeShared<UserProfileStructure>();
        Quorvane::Serialization::readRecord(profile, buffer, logger);
        benchmark::DoNotOptimize(profile.get());
    }
    state.SetBytesProcessed(state.iterations() * buffer.writerIndex());
}
BENCHMARK(readBinary)->Name("Profile/read/binary")->Unit(benchmark::kMicrosecond);

void writeJson(benchmark::State& state) {
    const auto profile = fullProfile();
    for (auto _ : state) benchmark::DoNotOptimize(profile.toJson());
    // Written once more after the loop, only to learn the size; this isn't timed.
    state.SetBytesProcessed(state.iterations() * static_cast<int64_t>(profile.toJson().size()));
}
BENCHMARK(writeJson)->Name("Profile/write/JSON")->Unit(benchmark::kMicrosecond);

// The text is made once outside the loop, so only the parsing is timed, together with the building
// and freeing of the profile.
void readJson(benchmark::State& state) {
    const std::string json = fullProfile().toJson();
    for (auto _ : state) benchmark::DoNotOptimize(Quorvane::Serialization::fromJson<UserProfileStructure>(json));
    state.SetBytesProcessed(state.iterations() * static_cast<int64_t>(json.size()));
}
BENCHMARK(readJson)->Name("Profile/read/JSON")->Unit(benchmark::kMicrosecond);

}  // namespace
