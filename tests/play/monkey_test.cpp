// A seeded monkey taps, drags and types through lobby and matches. The test player fails on every logged error; the
// monkey adds that it is never stuck and that nothing grows. VERBOSE=1 shows what it touches.
#include <algorithm>
#include <random>
#include <set>
#include <span>

#include "client/context/client_context.h"
#include "client/context/navigation.h"
#include "dev/devlobby/account_store.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/event_system.h"
#include "play/heap.h"
#include "play/monkey.h"
#include "support/player/screen_objects.h"
#include "support/player/test_player.h"

namespace Vornholt::Game::Client {
namespace {

using Engine::Input;

// Times are in seconds of the game, so limits are written as multiples of this.
constexpr float minute = 60;

// W, A, S and D are missing because Drive holds and releases them.
constexpr const char* keys[] = {"1",
                                "2",
                                "3",
                                "4",
                                "B",
                                "E",
                                "F",
                                "R",
                                "Q",
                                "C",
                                "PadA",
                                "PadB",
                                "PadX",
                                "PadY",
                                "Escape",
                                "Space",
                                "Home",
                                "End",
                                "Left",
                                "Right",
                                "PadLeftShoulder",
                                "PadRightShoulder",
                                "PadStart",
                                "PadBack"};
constexpr const char* axes[] = {"Horizontal",    "Vertical",    "RightHorizontal",
                                "RightVertical", "LeftTrigger", "RightTrigger"};
constexpr std::pair<int, int> windowSizes[] = {{1280, 720}, {1024, 768}, {2340, 1080}, {640, 360}};
/// Parts of the names of the controls that lead out of the lobby or a match.
constexpr const char* exits[] = {"PlayButton", "StartButton", "TutorialButton", "Surrender"};
/// What it looks for when it has seen enough.
constexpr const char* waysOn[] = {"PlayButton", "StartButton", "Surrender", "NavigationBackButton"};
// Awkward input for a text field: a line break, deletions in both directions, characters of
// several bytes, unfinished markup and placeholders, quotes and a backslash.
constexpr const char* typings[] = {"a", " ", "\n", "\b\b\b", "\x7f", "Жук 🐒", "<b><color=", "{0} {", "%s\"\\", "-1"};

bool IsInMatch() { return Engine::Scenes::IsLoaded("ClientMap"); }

/// The pop-up, else the screen, else the scene.
std::string Place() {
    // The match comes before pop-ups and screens. Otherwise a pop-up in battle would look to
    // Arrive like the end of the match and be counted as one.
    if (IsInMatch()) return "Match";
    const ClientContext& context = ClientContext::Current();
    if (const auto popUp = context.PopUpManager ? context.PopUpManager->GetActivePopup() : nullptr)
        return Engine::Format("{0}", popUp->PopUpId());
    if (const auto screen = context.ScreenSwitcher ? context.ScreenSwitcher->CurrentScreen() : nullptr)
        return Engine::Format("{0}", screen->ScreenId());
    return Engine::Scenes::Active() ? Engine::Scenes::Active()->Name() : "no scene";
}

// Plays in rounds of one random action, perhaps a pause, and a look at where it has got to. Two
// things steer it: Touches makes rarely used controls more attractive, and patientUntil_ decides
// whether exits are avoided or sought. Entering and leaving a match set a new patience, so it
// alternates between lobby and battle.
class Monkey {
public:
    /// It keeps off the `exits` for a random time: up to `mostPatience` in a match, and a quarter of it in the lobby.
    Monkey(TestPlayer& player, int32_t seed, float mostPatience)
        : player_(player), random_(seed), mostPatience_(mostPatience) {
        player_.ExpectError("ERROR SignIn");  // the stand-ins of the sign-in services refuse everybody
        patientUntil_ = Between(0, mostPatience_ / 4);
        // The game's own generators get the same seed, so that a run can be repeated and not just
        // the monkey's choices.
        Engine::Random::Game().SetSeed(seed);
        Engine::Random::Effects().SetSeed(seed);
        // Time is added up from the length of the frames and not read from a clock, so patience
        // and limits do not depend on how fast the machine is. The hook holds this object and is
        // removed in the destructor.
        player_.BeforeFrame = [this] { now_ += Engine::Time::StepLength(); };
    }
    ~Monkey() {
        player_.BeforeFrame = nullptr;
        // Meddle may have changed the window, which is global and would carry over into the next
        // test.
        std::tie(Engine::Screen::Width, Engine::Screen::Height) = firstWindowSize_;
    }

    void Play(float seconds) {
        // The assertions in LookAround merely leave that function, so the loop itself has to ask
        // whether something has failed.
        for (const double end = now_ + seconds; now_ < end && !testing::Test::HasFailure();) {
            Act();
            if (OneIn(2)) player_.Wait(Between(0, 0.6f));
            LookAround();
        }
    }

    std::set<std::string> Places;
    std::map<std::string, int> Touches;  // by the control's path
    int Matches = 0;
    /// At the first sight of the main screen after each match.
    std::vector<size_t> Components, Bytes;

private:
    void Act() {
        // The weights add up to 100, the range of the roll. With less, some rolls would do
        // nothing; with more, the last actions would become rarer or unreachable.
        static constexpr struct {
            int Weight;
            void (Monkey::*Do)();
        } actions[] = {{40, &Monkey::Tap},      {4, &Monkey::TapTwice},  {4, &Monkey::TapTwoAtOnce},
                       {3, &Monkey::Hold},      {12, &Monkey::Drag},     {4, &Monkey::RestFinger},
                       {12, &Monkey::PressKey}, {10, &Monkey::Drive},    {3, &Monkey::TiltPad},
                       {3, &Monkey::Type},      {3, &Monkey::TurnWheel}, {1, &Monkey::LookAway},
                       {1, &Monkey::Meddle}};
        // The weights are subtracted in turn until the roll falls below zero. A 45 becomes 5 after
        // Tap, 1 after TapTwice and -3 at TapTwoAtOnce, which is done.
        int roll = Below(100);
        for (const auto& action : actions)
            if ((roll -= action.Weight) < 0) return (this->*action.Do)();
    }

    void Tap() {
        const int pointer = OneIn(2) ? 0 : Input::Mouse;
        player_.PressAt(Aim(), pointer);
        player_.Release(pointer);
    }
    void TapTwice() {
        // Aimed once, so that the second tap hits the same pixel even if the first has opened
        // something there.
        const Vector2 pixel = Aim();
        player_.TapAt(pixel);
        player_.TapAt(pixel);
    }
    void TapTwoAtOnce() {
        const Vector2 first = Aim(), second = Aim();
        player_.PressAt(first, 0);
        player_.PressAt(second, 1);
        // The first finger is lifted directly through Input, so that no step of the player lies
        // between the two releases.
        Input::SetPointer(0, first, false);
        player_.Release(1);
    }
    void Hold() {
        player_.PressAt(Aim());
        player_.Wait(Between(0.3f, 1.5f));
        player_.Release();
    }
    void Drag() {
        player_.PressAt(Aim());
        // Below(3) gives 0 to 2, which makes one to three strokes.
        for (int stroke = Below(3); stroke >= 0; --stroke) player_.MoveBy({Between(-250, 250), Between(-250, 250)});
        player_.Release();
    }
    /// A finger that stays down while the others go on, also from one scene into the next.
    void RestFinger() {
        // Fingers 0 and 1 and the mouse belong to the other actions, so they do not lift this one
        // by accident.
        constexpr int finger = 2;
        // The exchange flips the flag and returns its old value: a finger that was down is
        // released, otherwise it is put down now.
        if (std::exchange(isFingerResting_, !isFingerResting_)) return player_.Release(finger);
        player_.PressAt(Aim(), finger);
        if (OneIn(2)) player_.MoveBy({Between(-100, 100), Between(-100, 100)}, finger);
    }
    void PressKey() { player_.PressKey(OneOf(keys)); }
    /// Mostly towards the enemy, since a random walk would never leave the base.
    void Drive() {
        // The keys stay as they are set until the next Drive or LookAway, so the tank goes on
        // while other actions run.
        Input::SetKey("W", !OneIn(5));
        for (const char* key : {"A", "S", "D"}) Input::SetKey(key, OneIn(6));
    }
    void TiltPad() {
        // Three axes in four return to rest on average, so the pad is not tilted in all directions
        // for good.
        for (const char* axis : axes) Input::SetAxis(axis, OneIn(4) ? Between(-1, 1) : 0);
    }
    /// Now and then a name that is allowed, or the launcher would never let it in.
    void Type() {
        player_.Type(OneIn(4) ? std::string(30, '\b') + std::string(30, '\x7f') + "Monkey" : OneOf(typings));
    }
    void TurnWheel() {
        // The mouse is placed first, so that the wheel turns over the spot aimed at.
        Input::SetPointer(Input::Mouse, Aim(), false);
        Input::TurnWheel({0, Between(-5, 5)});
    }
    void LookAway() {
        Input::ReleaseAll();
        Engine::Loop::SetFocused(false);
        player_.Wait(Between(0, 1));
        Engine::Loop::SetFocused(true);
    }
    /// What happens to a game from outside: another window size, a phone call, a lobby that restarts.
    void Meddle() {
        if (OneIn(10))
            std::tie(Engine::Screen::Width, Engine::Screen::Height) = windowSizes[Below(std::size(windowSizes))];
        if (OneIn(10)) {
            // No frame runs between the two calls, so the game has to cope with a pause that is
            // over at once.
            Engine::Loop::SetPaused(true);
            Engine::Loop::SetPaused(false);
        }
        // Others may play at a lobby of another process.
        if (OneIn(IsInMatch() ? 60 : 10) && !player_.KeepsRealTime) {
            // The errors are announced before the lobby stops, since the test player fails on
            // those it does not expect. The game then has to stand up to ten seconds without a
            // lobby.
            player_.ExpectError("LobbyConnectionLost");
            player_.ExpectError("OnLobbyConnectionFailed");
            player_.StopLobby();
            player_.Wait(Between(0, 10));
            player_.StartLobby();
        }
    }

    /// Mostly a control that can be reached, the rarely touched ones more likely; else any pixel.
    Vector2 Aim() {
        std::multimap<float, SceneObject*> byCuriosity;
        // One time in five the search is skipped and the list stays empty, which leads to the
        // random pixel below.
        if (!OneIn(5)) {
            for (Component* component : SceneObject::FindComponents<Component>()) {
                // An object with several components that count as controls is entered once for
                // each, which raises its chances a little.
                SceneObject& object = *component->Object();
                if (!IsControl(*component) || !Engine::Canvas::RootOf(object)) continue;
                const std::string path = PathOf(&object);
                const auto touches = Touches.find(path);
                // A lower value means more attractive. Once patience has run out, the ways on get
                // 0.3 and beat even a control that was never touched, which has 1. After eight
                // touches a control is at 3.
                const float familiarity = !IsPatient() && HasOneOf(waysOn, path) ? 0.3f
                                          : touches == Touches.end()             ? 1
                                                                     : std::sqrt(1.f + float(touches->second));
                // This draws a weighted random order in which the chance to come first is
                // proportional to 1 / familiarity. Between two controls with 1 and 3, the first
                // wins three times in four. The lower bound of 1e-6 keeps the logarithm finite.
                byCuriosity.emplace(-std::log(Between(1e-6f, 1)) * familiarity, &object);
            }
        }
        for (const auto& [rank, control] : byCuriosity) {
            const Vector2 pixel = player_.PlaceOf(*control);
            // Controls are tried in the drawn order until one can really be hit. Those that are
            // off the screen, covered or forbidden are passed over and gain no touch.
            if (!IsOnScreen(pixel) || !Meets(pixel, *control) || IsForbidden(pixel)) continue;
            const std::string path = PathOf(control);
            ++Touches[path];
            Engine::Logger::Get("Monkey").Info(Engine::Format("{0} s: {1}", now_, path));
            return pixel;
        }
        for (;;) {
            // The upper bounds are excluded, so the pixel lies within the window, whose size
            // Meddle may have changed.
            const Vector2 pixel{Between(0, float(Engine::Screen::Width)), Between(0, float(Engine::Screen::Height))};
            if (!IsForbidden(pixel)) return pixel;
        }
    }
    static bool IsControl(Component& component) {
        return dynamic_cast<Engine::PointerClickHandler*>(&component) ||
               dynamic_cast<Engine::PointerDownHandler*>(&component) || dynamic_cast<Engine::DragHandler*>(&component);
    }
    static bool IsOnScreen(Vector2 pixel) {
        return pixel.X >= 0 && pixel.Y >= 0 && pixel.X < float(Engine::Screen::Width) &&
               pixel.Y < float(Engine::Screen::Height);
    }
    static bool Meets(Vector2 pixel, const SceneObject& control) {
        // What is hit is often a part of the control, such as its label, so the search climbs the
        // parents. If it reaches the top without meeting the control, something else covers it.
        const SceneObject* hit = UppermostAt(pixel);
        while (hit && hit != &control) hit = hit->Parent();
        return hit != nullptr;
    }
    bool IsForbidden(Vector2 pixel) const {
        // Exits are forbidden only as long as patience lasts. The whole path is compared, so a
        // name also matches when it stands in a parent of what was hit.
        const SceneObject* hit = IsPatient() ? UppermostAt(pixel) : nullptr;
        return hit && HasOneOf(exits, PathOf(hit));
    }
    bool IsPatient() const { return now_ < patientUntil_; }
    static bool HasOneOf(std::span<const char* const> names, const std::string& path) {
        return std::ranges::any_of(names, [&](const char* name) { return path.find(name) != path.npos; });
    }

    void LookAround() {
        if (const std::string place = Place(); place != place_) Arrive(place);
        // Patience is renewed whenever a match is entered or left, so a quarter of an hour beyond
        // its end means that the monkey finds no way across.
        ASSERT_LT(now_ - patientUntil_, 15 * minute) << "no way between lobby and match, last in " << place_;
        // A whole match counts as one place, so the limit for staying in one place applies outside
        // it only.
        ASSERT_TRUE(IsInMatch() || now_ - arrivedAt_ < 5 * minute) << "no way on from " << place_;
    }
    void Arrive(const std::string& place) {
        // The exchange returns the place before, so a match is counted when it is left and not
        // when it is entered.
        if (std::exchange(place_, place) == "Match") {
            ++Matches;
            patientUntil_ = now_ + Between(0, mostPatience_ / 4);
        }
        Places.insert(place);
        arrivedAt_ = now_;
        if (IsInMatch()) patientUntil_ = now_ + Between(0, mostPatience_);
        // Holds once per match, as the list then catches up with Matches. Nothing is measured
        // before the first match.
        if (place == "MainScreen" && std::ssize(Components) < Matches) {
            // If several matches went by without the main screen, the gap is filled with the
            // present value, so that the index remains the number of the match.
            Components.resize(Matches, SceneObject::FindComponents<Component>(Engine::Include::Inactive).size());
            Bytes.resize(Matches, AllocatedBytes());
        }
    }

    // The generator is unsigned, so the remainder lies between 0 and end - 1. The end must be
    // above 0.
    int Below(int end) { return int(random_() % end); }
    bool OneIn(int count) { return Below(count) == 0; }
    float Between(float from, float to) { return std::uniform_real_distribution(from, to)(random_); }
    const char* OneOf(std::span<const char* const> choices) { return choices[Below(int(choices.size()))]; }

    TestPlayer& player_;
    std::mt19937 random_;
    const float mostPatience_;
    const std::pair<int, int> firstWindowSize_{Engine::Screen::Width, Engine::Screen::Height};
    std::string place_;
    double now_ = 0, arrivedAt_ = 0, patientUntil_ = 0;  // seconds of the game
    bool isFingerResting_ = false;
};

void PrintReport(const Monkey& monkey, TestPlayer& player) {
    std::cout << monkey.Matches << " matches, " << monkey.Touches.size() << " controls, in "
              << Engine::Join(", ", monkey.Places) << "\nAfter each match: " << Engine::Join(", ", monkey.Components)
              << " components in " << Engine::Join(", ", monkey.Bytes) << " bytes\n";
    for (const Dev::PlayedMatch& match : player.Lobby().Accounts().Get(1).History) {
        std::cout << Engine::Format("{0} in {1}: {2} s, {3} kills, {4} deaths\n", match.TankId, match.GameMode,
                                    match.End - match.Begin, match.Kills, match.Deaths);
    }
}

/// What is loaded varies, and the first matches fill caches. A leak raises even the least value of the second half
/// above the median of the first.
void ExpectNoGrowth(std::vector<size_t> values, size_t allowance) {
    // With five values the first half has three and the second two. For 100, 130, 120, 125, 140
    // the median of the first is 120 and the least of the second 125, so an allowance of 5
    // suffices. At least two values are needed, or the second half is empty. The list is a copy,
    // as it gets sorted.
    const auto half = values.begin() + (std::ssize(values) + 1) / 2;
    std::sort(values.begin(), half);
    EXPECT_LE(*std::min_element(half, values.end()), values[(half - values.begin()) / 2] + allowance);
}

}  // namespace

// The monkey lives until Play returns and takes over the player's BeforeFrame for that time. Its
// patience is at most two minutes in a match and 30 s in the lobby.
void PlayAtRandom(TestPlayer& player, int32_t seed, float seconds) { Monkey(player, seed, 2 * minute).Play(seconds); }

namespace {

TEST(Monkey, BreaksNothingInAMinuteOfLobby) {
    TestPlayer player;
    // The first patience is drawn from up to 150 minutes, a quarter of this, so it hardly ever
    // ends within the minute and the monkey stays in the lobby.
    Monkey monkey(player, 1, 600 * minute);
    player.EnterLobby();
    monkey.Play(minute);
    EXPECT_GE(monkey.Places.size(), 3u);
    EXPECT_GE(monkey.Touches.size(), 15u);
}

TEST(Monkey, BreaksNothingInAMinuteOfBattle) {
    TestPlayer player;
    player.Lobby().Settings().TeamSize = 2;
    Monkey monkey(player, 1, 600 * minute);
    player.EnterMatch();
    monkey.Play(minute);
    // The exits were to be avoided, so the minute must end in the same battle.
    EXPECT_TRUE(IsInMatch());
    EXPECT_GE(monkey.Touches.size(), 15u);
}

class LongMonkey : public testing::TestWithParam<int32_t> {};

TEST_P(LongMonkey, BreaksNothingInTwoHours) {
    // With N = 10 the seeds are 11 and 12. The two parameters are neighbours, so one seed is even
    // and the other odd.
    const int32_t seed = GetParam() + GTEST_FLAG_GET(random_seed);  // --gtest_random_seed=N tries others
    TestPlayer player;
    // Even seeds begin with the tutorial and a forced change of name, odd ones without, so the
    // pair covers both ways in. This is set before the player starts.
    player.Lobby().Settings().Tutorial = player.Lobby().Settings().ForceNameChange = seed % 2 == 0;
    player.BeNewcomer();
    Monkey monkey(player, seed, 15 * minute);
    player.Start();
    monkey.Play(120 * minute);
    ASSERT_GT(monkey.Matches, 0);
    PrintReport(monkey, player);

    EXPECT_GE(player.Lobby().Accounts().Get(1).TotalMatches, 3) << "tutorials do not count";
    // ExpectNoGrowth needs enough matches in both halves to tell a leak from the first filling of
    // caches.
    ASSERT_GE(monkey.Components.size(), 5u);
    EXPECT_GE(monkey.Places.size(), 10u);
    EXPECT_GE(monkey.Touches.size(), 150u);
    ExpectNoGrowth(monkey.Components, 10);
    ExpectNoGrowth(monkey.Bytes, 2'000'000);  // caches of screens that he finds late
}

// The names carry the parameter 1 or 2, not the seed that results when the flag is added.
INSTANTIATE_TEST_SUITE_P(Seeds, LongMonkey, testing::Values(1, 2), testing::PrintToStringParamName());

}  // namespace
}  // namespace Vornholt::Game::Client
