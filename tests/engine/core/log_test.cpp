/*
 * Checks the log from a call on a Logger to the text that an output writes. Tests add outputs
 * whose writers fill a vector or a file, log a few lines and compare the text. Outputs and level
 * are shared by the whole process, so the fixture sets the level before each test and drops the
 * outputs after it. Single tests change the clock or the file size limit and undo that themselves.
 */
#include "engine/core/log.h"

#include <gmock/gmock.h>
#include <sys/resource.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "engine/core/engine_log.h"
#include "engine/core/log_outputs.h"
#include "engine/core/log_throttle.h"
#include "engine/core/time.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::MatchesRegex;

// The destructor drops the outputs while the vector they write to still exists, as members die
// after the destructor's body.
struct LogTest : testing::Test {
    LogTest() { SetLogLevel(LogLevel::Debug); }
    ~LogTest() override { ResetLogOutputs(); }

    LogWriter Into(std::vector<std::string>& lines) {
        return [&lines](const std::string& text) { lines.push_back(text); };
    }

    static std::string Read(const std::string& path) {
        std::ifstream file(path);
        return {std::istreambuf_iterator<char>(file), {}};
    }

    const Logger match = Logger::Get("MatchService");
    const Logger protocol = Logger::Get("protocol");
    std::vector<std::string> lines;
};

TEST_F(LogTest, LayoutsShowDateLevelLoggerAndMessage) {
    std::vector<std::string> credits;
    AddLogOutput({.Write = Into(lines)});
    AddLogOutput({.Layout = "%date{yyyy-MM-dd HH:mm:ss}; %message%newline", .Write = Into(credits)});
    // Percent signs in a message are plain text, unlike those in a layout.
    match.Info("Tick %d 100%");
    const std::string date = "20[0-9][0-9]-[0-1][0-9]-[0-3][0-9] [0-2][0-9]:[0-5][0-9]:[0-6][0-9]";
    EXPECT_THAT(lines, ElementsAre(MatchesRegex(date + ",[0-9][0-9][0-9] INFO  MatchService - Tick %d 100%\n")));
    EXPECT_THAT(credits, ElementsAre(MatchesRegex(date + "; Tick %d 100%\n")));
}

TEST_F(LogTest, AFloodOfOneLineIsSummedUpOnceASecond) {
    AddLogOutput({.Layout = "%message", .Write = Into(lines)});
    LogThrottle throttle;
    // At 100 the first line goes out and the next two are held back. 101 is a full second later,
    // so it reports those 2; 101.5 is held back and 105 reports that 1.
    for (const double time : {100., 100., 100.9, 101., 101.5, 105.}) {
        Clock::SetSteady(time);
        throttle.Log(match, LogLevel::Warn, "knock");
    }
    Clock::SetSteady({});
    EXPECT_THAT(lines, ElementsAre("knock", "knock, like 2 before", "knock, like 1 before"));
}

TEST_F(LogTest, TheFirstFilterThatDecidesCounts) {
    // Filters are asked in order. The Debug line of BotController passes since the name filter
    // accepts it before the level filter can deny it, and the Warn of MatchService passes since no
    // filter decides.
    AddLogOutput(
        {.Layout = "%logger %message",
         .Filters = {LoggerNameFilter("Bot", LogDecision::Accept), LevelFilter(LogLevel::Debug, LogDecision::Deny),
                     LoggerNameFilter("protocol", LogDecision::Deny)},
         .Write = Into(lines)});
    match.Debug("no");
    match.Warn("yes");
    protocol.Error("no");
    Logger::Get("BotController").Debug("yes");
    EXPECT_THAT(lines, ElementsAre("MatchService yes", "BotController yes"));
}

TEST_F(LogTest, LinesBelowTheLevelAreNotEvenMade) {
    // Without an output the level alone is not enough: Info is off although Debug is set, while
    // Warn stays on.
    EXPECT_FALSE(match.IsEnabled(LogLevel::Info)) << "nobody takes it yet";
    EXPECT_TRUE(match.IsEnabled(LogLevel::Warn));
    AddLogOutput({.Layout = "%message", .Write = Into(lines)});
    EXPECT_TRUE(match.IsEnabled(LogLevel::Debug));
    SetLogLevel(LogLevel::Error);
    match.Warn("no");
    match.Error("yes");
    SetLogLevel(LogLevel::Debug);
    EXPECT_THAT(lines, ElementsAre("yes"));
}

TEST_F(LogTest, AnOutputOfOneLoggerTakesOnlyItsEvents) {
    AddLogOutput({.Layout = "%message", .Write = Into(lines)}, "protocol");
    match.Info("no");
    protocol.Info("yes");
    EXPECT_THAT(lines, ElementsAre("yes"));
}

TEST_F(LogTest, ContextsEndAlsoOnFailure) {
    AddLogOutput({.Layout = "[%ndc] %message", .Write = Into(lines)});
    try {
        LogContext outer("host 1");
        LogContext inner("player 2");
        match.Info("in");
        throw std::runtime_error("left");
    } catch (const std::runtime_error& failure) {
        // Unwinding has destroyed both contexts before the handler runs, so %ndc is empty here.
        match.Warn("out", failure);
    }
    EXPECT_THAT(lines, ElementsAre("[host 1 player 2] in", "[] outstd::runtime_error: left\n"));
}

TEST_F(LogTest, FilesOverwriteOrAppend) {
    const std::string path = testing::TempDir() + "log_test/lines.log";
    for (const auto& [mode, expected] : {std::pair{LogFileMode::Overwrite, "one\n"},
                                         {LogFileMode::Append, "one\none\n"},
                                         {LogFileMode::OpenPerWrite, "one\none\none\n"},
                                         {LogFileMode::Overwrite, "one\n"}}) {
        // The file is read while the output is still open, so a line has to reach it with the
        // write itself. The reset then ends this output before the next mode opens the same path.
        AddLogOutput({.Layout = "%message%newline", .Write = LogFile(path, mode)});
        match.Info("one");
        EXPECT_EQ(Read(path), expected);
        ResetLogOutputs();
    }
    std::filesystem::remove_all(testing::TempDir() + "log_test");
}

TEST_F(LogTest, AFileGoesOnWhenTheDiskHasRoomAgain) {
    const std::string path = testing::TempDir() + "full-disk-" + std::to_string(getpid()) + ".log";
    AddLogOutput({.Layout = "%message%newline", .Write = LogFile(path, LogFileMode::Overwrite)});
    // A write beyond the limit raises SIGXFSZ, which would end the process; ignored, it lets the
    // write fail with an error instead.
    const auto previous = signal(SIGXFSZ, SIG_IGN);
    rlimit room;
    getrlimit(RLIMIT_FSIZE, &room);
    // Lowering the soft limit alone allows raising it again without privileges.
    const rlimit full{0, room.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    match.Info("during");
    setrlimit(RLIMIT_FSIZE, &room);
    signal(SIGXFSZ, previous);
    match.Info("after");
    EXPECT_THAT(Read(path), testing::EndsWith("after\n"));
    std::filesystem::remove(path);
}

TEST_F(LogTest, ListenersOfTheEngineLogMayLog) {
    AddLogOutput({.Layout = "%message"});
    std::vector<std::pair<EngineLogType, std::string>> heard;
    auto subscription = EngineLog::Subscribe([&](const std::string& text, const std::string&, EngineLogType type) {
        heard.emplace_back(type, text);
        // This error must not come back to the listener, or it would call itself without end. The
        // expected list has no entry for it.
        match.Error("heard " + text);
    });
    match.Info("a");
    match.Error("b");
    EngineLog::Write(std::logic_error("c"));
    subscription.reset();
    match.Error("d");
    EXPECT_THAT(heard, ElementsAre(std::pair(EngineLogType::Log, "a"), std::pair(EngineLogType::Error, "b"),
                                   std::pair(EngineLogType::Exception, "std::logic_error: c")));
}

}  // namespace
}  // namespace Engine
