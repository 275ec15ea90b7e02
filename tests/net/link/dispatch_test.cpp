#include <gmock/gmock.h>

#include "net/link/action_switch.h"
#include "net/link/engine_synchronization_context.h"
#include "net/link/protocol_filter.h"

namespace Vornholt::Net::Test {
namespace {

using testing::ElementsAre;

struct Event {
    virtual ~Event() = default;
};
struct Arrival : Event {};
struct LateArrival : Arrival {};

TEST(ActionSwitch, TriesTheExactClassAndThenTheDefault) {
    ActionSwitch<Event, std::string> actions;
    std::string heard;
    actions.ProcessEvent(heard, Arrival());  // nobody is there
    actions.SetAction<Arrival>([](std::string& sender, const Arrival&) { sender += "arrival "; });
    actions.ProcessEvent(heard, LateArrival());
    actions.SetDefaultAction([](std::string& sender, const Event&) { sender += "anything "; });
    actions.ProcessEvent(heard, Arrival());
    actions.ProcessEvent(heard, LateArrival());
    actions.SetAction<Arrival>(nullptr);
    actions.ProcessEvent(heard, Arrival());
    EXPECT_EQ(heard, "arrival anything anything ");
}

TEST(ActionSwitch, LetsAHandlerReplaceItself) {
    ActionSwitch<Event> actions;
    std::vector<std::string> heard;
    actions.SetAction<Arrival>([&, text = std::string("a text too long to be kept in place")](const Arrival&) {
        actions.SetAction<Arrival>([&](const Arrival&) { heard.push_back("second"); });
        heard.push_back(text);
    });
    actions.ProcessEvent(Arrival());
    actions.ProcessEvent(Arrival());
    EXPECT_THAT(heard, ElementsAre("a text too long to be kept in place", "second"));
}

TEST(EngineSynchronizationContext, RunsWhatIsPostedMeanwhileAndKeepsWhatAFailureLeaves) {
    EngineSynchronizationContext context;
    std::vector<int> ran;
    context.Post([&] {
        ran.push_back(1);
        context.Post([&] { ran.push_back(3); });
    });
    context.Post([&] { ran.push_back(2); });
    context.ProcessEvents();
    EXPECT_THAT(ran, ElementsAre(1, 2, 3));
    EXPECT_EQ(context.LastEventQueueSize(), 3);

    context.Post([] { throw std::runtime_error("broken"); });
    context.Post([&] { ran.push_back(4); });
    EXPECT_THROW(context.ProcessEvents(), std::runtime_error);
    EXPECT_EQ(ran.size(), 3u);
    context.ProcessEvents();
    EXPECT_THAT(ran, ElementsAre(1, 2, 3, 4));
}

TEST(EngineSynchronizationContext, ReturnsFromAFlood) {
    EngineSynchronizationContext context;
    int ran = 0;
    const std::function<void()> another = [&] {
        ++ran;
        context.Post(another);
    };
    context.Post(another);
    context.ProcessEvents();
    const int first = ran;
    context.ProcessEvents();
    EXPECT_GT(ran, first);
}

TEST(ProtocolFilter, KeepsProtocolLinesInTheirOwnOutput) {
    std::string protocol, general;
    const auto add = [](ProtocolFilter::FilterOption option, std::string& lines) {
        Engine::AddLogOutput({"%message%newline", {ProtocolFilter::Create(option)}, [&lines](const std::string& text) {
                                  lines += text;
                              }});
    };
    add(ProtocolFilter::ProtocolPassThrough, protocol);
    add(ProtocolFilter::NoProtocolPassThrough, general);

    ProtocolFilter::IsEnabled = false;
    ProtocolFilter::LogIncoming("a", "b", "switched off");
    ProtocolFilter::IsEnabled = true;
    ProtocolFilter::LogIncoming("10.0.0.2:5000", "10.0.0.1:7100", "Ping");
    ProtocolFilter::LogOutgoing("10.0.0.1:7100", "10.0.0.2:5000", "Pong");
    ProtocolFilter::IsEnabled = false;
    Engine::Logger::Get("protocol.other").Info("something else");
    Engine::ResetLogOutputs();

    EXPECT_EQ(protocol,
              "10.0.0.2:5000;10.0.0.1:7100;IN;Ping\n"
              "10.0.0.1:7100;10.0.0.2:5000;OUT;Pong\n");
    EXPECT_EQ(general, "something else\n");
}

}  // namespace
}  // namespace Vornholt::Net::Test
