/*
 * Checks which failures become bug reports and what those say. The fixture puts in a sender that
 * collects the reports in sent, and reports() lets a step pass before it hands them out.
 * DebugUtils keeps its state between tests, so the fixture starts each of its tests with begin,
 * which resets it.
 */
#include "services/DebugUtils.h"

#include "../common/PlayTest.h"
#include "runtime/base/Error.h"

namespace {

namespace Console = Runtime::Console;
using Korvath::Utils::BugReportText;
using Korvath::Utils::DebugUtils;

class BugReports : public PlayTest {
protected:
    BugReports() { begin(false); }

    void begin(bool debugMode) {
        // Comes first: reports counted in an earlier test would otherwise use up the limit of this
        // one.
        DebugUtils::reset();
        DebugUtils::Initialize(debugMode);
        DebugUtils::sendWith([this](const BugReportText& report) { sent.push_back(report); });
    }
    const std::vector<BugReportText>& reports() {
        probe->step();
        return sent;
    }
    static void report(const std::string& message) {
        try {
            throw Runtime::FormatError(message);
        } catch (const std::exception& error) {
            DebugUtils::reportBug(error, false);
        }
    }

    std::vector<BugReportText> sent;
};

TEST_F(BugReports, TellWhatHappenedWhere) {
    report("bad number");
    ASSERT_EQ(reports().size(), 1u);
#ifdef KORVATH_BACKTRACE
    // Compares just the beginning, as the line number after the colon moves with edits.
    EXPECT_EQ(sent[0].subject.rfind("EXCEPTION at: DebugUtilsTest.cpp:", 0), 0u) << sent[0].subject;
#endif
    EXPECT_EQ(sent[0].body.rfind("EXCEPTION: bad number\n\nStacktrace:\n", 0), 0u) << sent[0].body;
}

TEST_F(BugReports, StopAfterTwo) {
    // The limit of two holds for exceptions: c is dropped, while the direct report below still
    // arrives as the third.
    for (const char* message : {"a", "b", "c"}) report(message);
    EXPECT_EQ(reports().size(), 2u);
    DebugUtils::reportBug("LoadSceneFailure", "direct ones go on", true);
    EXPECT_EQ(reports().size(), 3u);
}

TEST_F(BugReports, DirectOnesCountForTheOthers) {
    DebugUtils::reportBug("LoadSceneFailure", "", true);
    DebugUtils::reportBug("LoadSceneFailure", "", true);
    // The two direct ones have used up the limit, so an exception no longer gets through.
    report("dropped");
    EXPECT_EQ(reports().size(), 2u);
}

TEST_F(BugReports, ComeFromTheConsoleOnceForEachFailure) {
    Console::error("no report");
    try {
        throw std::out_of_range("index");
    } catch (const std::exception& error) {
        // The same exception comes in through the console and directly, and must make one report;
        // the plain error above makes none.
        Console::exception(error);
        DebugUtils::reportBug(error, false);
    }
    EXPECT_EQ(reports().size(), 1u);
}

TEST_F(BugReports, WaitForSomebodyToSendThem) {
    DebugUtils::sendWith({});
    report("early");
    EXPECT_TRUE(reports().empty());
    DebugUtils::sendWith([this](const BugReportText& late) { sent.push_back(late); });
    // Read from sent without another step: the waiting report must come as soon as there is a
    // sender.
    EXPECT_EQ(sent.size(), 1u);
}

TEST_F(BugReports, StayAwayInDebugMode) {
    begin(true);
    for (int i = 0; i < 5; ++i) report("quiet");
    EXPECT_TRUE(reports().empty());
    // Still true in debug mode, so this answer alone doesn't tell whether a report is sent.
    EXPECT_TRUE(DebugUtils::ShouldReportMessage(Console::Kind::Exception));
}

TEST_F(BugReports, NameWhoAsserted) {
    // The first frame is the check itself; the subject must name its caller, with dots for the
    // colons and the bare file name.
    DebugUtils::HandleAssertionFailed(
        "Check () (at src/common/Check.cpp:9)\nKorvath::Game::Stage::Load () (at src/game/Stage.cpp:12)", "no floor");
    ASSERT_EQ(reports().size(), 1u);
    EXPECT_EQ(sent[0].subject, "ASSERT at: Korvath.Game.Stage.Load (Stage.cpp:12)");
}

TEST(BugReportTexts, NameTheFile) {
    // The subjects take what follows the last slash of the first line, less its last character,
    // which is normally the closing bracket. That is why "no place" loses its e and "ends/" leaves
    // nothing.
    const std::vector<std::pair<std::string, std::string>> cases{
        {"", "E"},
        {"A.B () (at src/app/File.cpp:123)\nC ()", "E at: File.cpp:123"},
        {"no place\r\n", "E at: no plac"},
        {"ends/\n", "E at: "}};
    for (const auto& [stack, subject] : cases) EXPECT_EQ(DebugUtils::BuildSubject("E", stack), subject);
}

}  // namespace
