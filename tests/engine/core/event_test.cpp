/*
 * Checks how Event and CallbackSet treat listeners that come, go, die or throw while a call is
 * under way. Each Listener adds its letter to one shared string, so the string shows who was
 * called and in what order. The Then action of a listener runs inside its own call and is the
 * place where tests change the list. The last test covers how a nested exception is put into
 * words.
 */
#include "engine/core/event.h"

#include <gtest/gtest.h>

#include <string>

#include "engine/core/engine_log.h"

namespace Engine {

namespace {

struct Listener : Referable {
    std::string* Heard;
    char Name;
    std::function<void()> Then;

    Listener(std::string& heard, char name) : Heard(&heard), Name(name) {}
    void Hear() {
        *Heard += Name;
        if (Then) Then();
    }
    void HearAgain() { Hear(); }
    void Fail() { throw std::runtime_error("expected"); }
};

struct EventTest : testing::Test {
    // Stands before the listeners, because they keep its address and it has to outlive them.
    std::string heard;
    Listener a{heard, 'a'}, b{heard, 'b'}, c{heard, 'c'};
};

}  // namespace

TEST_F(EventTest, RaisesOverTheListAsItWas) {
    Event<> event;
    auto dying = std::make_unique<Listener>(heard, 'd');
    event.Add(&a, &Listener::Hear);
    event.Add(&b, &Listener::Hear);
    event.Add(dying.get(), &Listener::Hear);
    Subscription subscription = event.Subscribe([&] { heard += 's'; });
    // Runs while the raise is at its first listener. The destroyed listener and the reset
    // subscription are skipped at once, unlike b, so the first raise gives "ab" and the second
    // adds "ac".
    a.Then = [&] {
        event.Remove(&b, &Listener::Hear);  // lives, so it still hears this one
        event.Add(&c, &Listener::Hear);     // the next one
        dying.reset();
        subscription.Reset();
    };
    event.Raise();
    EXPECT_EQ(heard, "ab");
    a.Then = {};
    event.Raise();
    EXPECT_EQ(heard, "abac");
}

TEST_F(EventTest, RemovesTheLatestOfTwins) {
    Event<> event;
    for (Listener* listener : {&a, &b, &a}) event.Add(listener, &Listener::Hear);
    // Taking the first of the twins would leave "ba" instead of "ab".
    event.Remove(&a, &Listener::Hear);
    // Removal compares the method as well as the object, so b stays, although HearAgain ends up in
    // Hear.
    event.Remove(&b, &Listener::HearAgain);  // another operation
    event.Raise();
    EXPECT_EQ(heard, "ab");
}

TEST_F(EventTest, AFailureStopsARaiseUnlessItIsGuarded) {
    Event<> event;
    event.Add(&a, &Listener::Fail);
    event.Add(&b, &Listener::Hear);
    EXPECT_THROW(event.Raise(), std::runtime_error);
    EXPECT_EQ(heard, "");
    // The guarded raise gets past the exception of a and still reaches b.
    event.RaiseGuarded();
    EXPECT_EQ(heard, "b");
}

TEST_F(EventTest, HoldsSharedListenersWeakly) {
    struct Shared : std::enable_shared_from_this<Shared> {
        int Calls = 0;
        void Hear() { ++Calls; }
    };
    Event<> event;
    auto shared = std::make_shared<Shared>();
    // Shared is no Referable; the event learns of its end through enable_shared_from_this and does
    // not keep it alive.
    event.Add(shared.get(), &Shared::Hear);
    event.Raise();
    EXPECT_EQ(shared->Calls, 1);
    shared = nullptr;
    EXPECT_FALSE(event.HasListeners());
}

TEST_F(EventTest, ASetHoldsEachOnceAndChangesAfterThePass) {
    CallbackSet<> set;
    for (Listener* listener : {&a, &a, &b}) set.Add(listener, &Listener::Hear);
    // Changes wait until the pass is over and then apply in their order: b still hears this pass,
    // and c, added last, joins the next.
    a.Then = [&] {
        set.Remove(&b, &Listener::Hear);
        set.Add(&c, &Listener::Hear);
        set.Remove(&c, &Listener::Hear);
        set.Add(&c, &Listener::Hear);
    };
    set.Run();
    EXPECT_EQ(heard, "ab");
    a.Then = {};
    set.Run();
    EXPECT_EQ(heard, "abac");
}

TEST_F(EventTest, ASetGuardsEachCallback) {
    std::string logged;
    const auto subscription =
        EngineLog::Subscribe([&](const std::string& text, const std::string&, EngineLogType type) {
            if (type == EngineLogType::Exception) logged = text;
        });
    CallbackSet<> set;
    set.Add(&a, &Listener::Fail);
    set.Add(&b, &Listener::Hear);
    set.Run();
    EXPECT_EQ(heard, "b");
    // The exception does not leave Run but reaches the log as its type and message.
    EXPECT_EQ(logged, "std::runtime_error: expected");
}

TEST(EngineLogTest, AFailureIsDescribedWithItsCauses) {
    try {
        try {
            throw std::out_of_range("no such file");
        } catch (const std::exception&) {
            std::throw_with_nested(std::runtime_error("no tank"));
        }
    } catch (const std::exception& failure) {
        // The nested exception has a type that belongs to the standard library, whose full name
        // varies, so only the end of the text is compared.
        EXPECT_TRUE(Describe(failure).ends_with("runtime_error>: no tank; cause: std::out_of_range: no such file"))
            << Describe(failure);
    }
}

}  // namespace Engine
