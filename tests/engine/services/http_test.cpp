/*
 * Runs the HTTP client against a listener in the same process, over the loopback address. The
 * listener answers only from inside Poll, so a test has to keep polling while a request is under
 * way. Finish does that until the request is done; tests that want silence leave it out.
 */
#include <gtest/gtest.h>

#include <netinet/in.h>
#include <unistd.h>
#include <thread>

#include "engine/core/loop.h"
#include "engine/services/http_listener.h"
#include "engine/services/http_request.h"

namespace Engine {
namespace {

struct HttpTest : testing::Test {
    HttpListener listener{0};
    const std::string large = std::string(1'000'000, 'x');
    // Members are initialised in the order of declaration, so the listener must stay above this
    // line, which reads its port.
    const std::string here = "http://127.0.0.1:" + std::to_string(listener.Port());

    void Finish(const HttpRequest& request) {
        // At most 10,000 rounds of a millisecond or more, so a request that hangs fails the test
        // instead of blocking it.
        for (int i = 0; i < 10'000 && !request.IsDone(); ++i) {
            listener.Poll([&](const HttpListener::Request& asked) {
                return asked.Path == "/large" ? large : asked.Path + "|" + asked.Query;
            });
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ASSERT_TRUE(request.IsDone());
    }
};

TEST_F(HttpTest, BringsThePage) {
    HttpRequest large(here + "/large", 20), small(here + "/status?filter=a", 20);
    EXPECT_FALSE(large.IsDone());
    Finish(large);
    Finish(small);
    EXPECT_TRUE(large.Succeeded()) << large.Error();
    // A plain comparison keeps a failure from printing two texts of a million characters.
    EXPECT_TRUE(large.Body() == this->large);
    EXPECT_EQ(large.Progress(), 1);
    EXPECT_EQ(small.Body(), "/status|filter=a");
}

TEST_F(HttpTest, LetsARoutineWait) {
    std::string page;
    // The closure holds the reference to page and must outlive the routine; the request is passed
    // by value and so lives in the routine's own frame.
    const auto wait = [&](std::shared_ptr<HttpRequest> request) -> Routine {
        co_await request;
        page = request->Body();
    };
    const auto request = std::make_shared<HttpRequest>(here + "/news", 20);
    StartDetached(wait(request));
    Finish(*request);
    // The request is done, yet the routine goes on only with the next frame of the loop.
    EXPECT_EQ(page, "");
    Loop::Frame(0);
    EXPECT_EQ(page, "/news|");
}

TEST_F(HttpTest, TellsWhatWentWrong) {
    const std::string closed = "http://127.0.0.1:1";
    for (const std::string& address : {closed, std::string("file:///etc/passwd"), std::string("nonsense://x")}) {
        HttpRequest request(address, 20);
        Finish(request);
        EXPECT_TRUE(request.HasNetworkError()) << address;
        EXPECT_FALSE(request.HasHttpError());
        EXPECT_NE(request.Error(), "");
        EXPECT_EQ(request.Body(), "");
    }
}

TEST_F(HttpTest, TellsAnErrorOfTheServerFromOneOfTheNetwork) {
    HttpRequest request(here, 20);
    const auto fail = [](const HttpListener::Request&) -> std::string { throw std::runtime_error("no page"); };
    // Poll returns false until somebody asks; then the exception of the handler leaves Poll and
    // ends the waiting.
    EXPECT_THROW(while (!listener.Poll(fail)) std::this_thread::yield(), std::runtime_error);
    Finish(request);
    EXPECT_TRUE(request.HasHttpError());
    EXPECT_FALSE(request.HasNetworkError()) << request.Error();
}

TEST_F(HttpTest, EndsWhenAbortedOrTooLate) {
    // The last one is never looked at: it is destroyed while still unanswered.
    HttpRequest late(here, 1), aborted(here), forgotten(here);
    aborted.Abort();
    for (const HttpRequest* request : {&aborted, &late}) {
        // Nobody answers.
        for (int i = 0; i < 10'000 && !request->IsDone(); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        EXPECT_TRUE(request->HasNetworkError());
    }
}

TEST_F(HttpTest, DropsAClientThatSaysNothing) {
    const int client = socket(AF_INET, SOCK_STREAM, 0);
    const sockaddr_in address{AF_INET, htons(listener.Port()), {htonl(INADDR_LOOPBACK)}, {}};
    ASSERT_EQ(connect(client, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    char byte;
    listener.Poll({});
    // -1 means the connection is open without data, 0 that the listener has closed it.
    EXPECT_EQ(recv(client, &byte, 1, MSG_DONTWAIT), -1);
    Loop::Frame(11);
    listener.Poll({});
    EXPECT_EQ(recv(client, &byte, 1, MSG_DONTWAIT), 0);
    close(client);
    // The fixture does not reset the loop, so the test that moved it on by 11 does.
    Loop::Reset();
}

}  // namespace
}  // namespace Engine
