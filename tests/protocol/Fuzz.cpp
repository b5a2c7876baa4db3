/*
 * Reads arbitrary bytes as commands and aborts when a command that was read doesn't come back the
 * same from its own JSON or binary form. The first byte of an input picks the form, the next two
 * hold the command id, high byte first, and the rest is content. seeds() writes the layout that
 * readAsOutsider() reads, so the two must change together. Both use one shared Reader, which holds
 * the registered commands.
 */
#include "Fuzz.h"

#include <cstdlib>

#include "Samples.h"
#include "protocol/ByteStream.h"
#include "protocol/CommandHttpMessageConverter.h"
#include "protocol/Deserialization.h"
#include "protocol/Json.h"
#include "protocol/KorvModuleContext.h"

using namespace Quorvane;
using namespace Quorvane::Serialization;

namespace {

struct Silent : Logging::ConsoleLogger {
    void info(std::string_view) override {}
    void error(std::string_view) override {}
    void error(std::string_view, const std::exception&) override {}
};

// The order of members matters: context needs logger, and converter needs both. The constructor's
// body runs after them and registers the commands that later lookups by id rely on.
struct Reader {
    Reader() { generated::KorvModuleContext::INSTANCE.init(context); }

    Silent logger;
    ApplicationContext context{logger};
    CommandHttpMessageConverter converter{logger, context.serializer};
};

Reader& reader() {
    static Reader only;
    return only;
}

// These values are stored in the first byte of each seed. A new form also needs a larger divisor
// in readAsOutsider().
enum Form : uint8_t { Body, Json, Frames };

// What was read must survive being written and read again.
void comesBackFromJson(const BasicCommand& command, const CommandType& type) {
    const std::string json = command.toJson();
    const auto again = type.make();
    JsonReader text(json);
    again->readJson(text);
    // Abort rather than throw: readAsOutsider() would catch a Runtime::Error and take the mismatch
    // for refused input.
    if (again->toJson() != json) std::abort();
}

void comesBackFromBytes(const BasicCommand& command, const CommandType& type) {
    Ported::Buffers::DynamicChannelBufferBE buffer(0);
    command.writeFields(buffer);
    const auto again = type.make();
    readRecord(again, buffer, reader().logger);
    Ported::Buffers::DynamicChannelBufferBE second(0);
    again->writeFields(second);
    // Both buffers start at capacity 0 and should get the same writes, so they grow alike and
    // their arrays can be compared whole.
    if (*buffer.array() != *second.array()) std::abort();
}

void readCommand(Form form, const CommandType& type, Runtime::BytesView input) {
    const auto command = type.make();
    if (form == Json) {
        JsonReader text(Runtime::asText(input));
        command->readJson(text);
        text.finish();
    } else {
        // The buffer wants shared bytes of its own, while input is only a view of the caller's
        // memory.
        Ported::Buffers::DynamicChannelBufferBE buffer(std::make_shared<Runtime::Bytes>(input.begin(), input.end()));
        readRecord(command, buffer, reader().logger);
        comesBackFromBytes(*command, type);
    }
    // The text is thrown away; the call is there to run the log code over odd values.
    command->ToString();
    comesBackFromJson(*command, type);
}

}  // namespace

void readAsOutsider(Runtime::BytesView input) {
    if (input.size() < 3) return;
    const auto form = static_cast<Form>(input[0] % 3);
    // Bytes 03 E8 give id 1000. A first byte of 80 or more gives a negative id, which the lookup
    // has to cope with.
    const auto id = static_cast<int16_t>(input[1] << 8 | input[2]);
    const auto rest = input.subspan(3);
    // Only Runtime::Error counts as a refusal. Any other exception leaves this function and shows
    // up as a failure.
    try {
        if (form == Frames) {
            ByteStream stream(rest);
            int64_t headerIx = 0;
            CommandHttpMessageConverter::Commands commands;
            reader().converter.readFromStream(stream, headerIx, commands);
        } else {
            readCommand(form, reader().context.serializer.GetCommandType(id), rest);
        }
    } catch (const Runtime::Error&) {
        // Refused, as bad input should be.
    }
}

std::vector<Runtime::Bytes> seeds() {
    std::vector<Runtime::Bytes> all;
    const auto add = [&](Form form, int16_t id, Runtime::BytesView content) {
        Runtime::Bytes seed = {form, static_cast<uint8_t>(id >> 8), static_cast<uint8_t>(id)};
        seed.insert(seed.end(), content.begin(), content.end());
        all.push_back(std::move(seed));
    };
    Ported::Buffers::DynamicChannelBufferBE buffer(0);
    for (const auto& sample : sampleCommands()) {
        const BasicCommand& command = *sample;
        // typeid of a reference yields the command's real class, not BasicCommand.
        const int16_t id = reader().context.serializer.GetCommandId(typeid(command));
        add(Json, id, Runtime::asBytes(sample->toJson()));
        const auto frame = reader().converter.serializeToBytes(*sample, buffer);
        // The id stays 0 because a frame carries its own in the header, and the reader ignores
        // this one.
        add(Frames, 0, frame);
        // Skips the seven bytes of the header, since a body is read without one.
        add(Body, id, Runtime::BytesView(frame).subspan(7));
    }
    return all;
}
