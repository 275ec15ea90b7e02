/*
 * Walks one player through a whole match, from the choice of a drone to the summary, on screens of
 * several sizes and in English and Russian. Look takes a picture at each station and checks the
 * texts on it, while ExpectControlsInPlace and ExpectApart measure where things lie. The stations
 * build on one another: the shop needs the credits, the recap a death and the summary a won match,
 * so a step that is moved or dropped breaks those after it.
 */
#include <regex>

#include "engine/assets/resources.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/overlap.h"
#include "engine/ui/text.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/server/objectives/server_research.h"
#include "hud_fixture.h"
#include "ui/hud/message_controller.h"

namespace Vornholt::UI {
namespace {

// Width and Language name both the test and its pictures, and Height appears in neither. Two
// devices that differ only in height would therefore share a name.
struct Device {
    int Width, Height;
    const char* Language;
};

/// Goes through all that the HUD shows. With PICTURES=folder it leaves a picture of each.
class LayoutTest : public HudFixture, public testing::WithParamInterface<Device> {
protected:
    // The screen size is global and outlives the test. HUD tests that expect the tank near X 640
    // count on a width of 1280.
    ~LayoutTest() override { Engine::Screen::Width = 1280, Engine::Screen::Height = 720; }

    // Waits 0.4 s so that what was just opened can settle, then checks the texts that are on the
    // screen at that moment. A picture is named like shop-1024-ru.
    void Look(const std::string& name) {
        SCOPED_TRACE(name);
        player.Wait(0.4f);
        player.Picture(Engine::Format("{0}-{1}-{2}", name, GetParam().Width, GetParam().Language));
        // Finds ids and unfilled placeholders: "Shop.Title" and "{0}" match, while "1.5" and
        // "Done. Next" do not, since a letter must stand right behind the dot and begin the word
        // before it. Static, so that it is compiled once.
        static const std::regex unfinished(R"([A-Za-z]\w+\.[A-Za-z]\w+|[{}])");
        for (const std::string& text : player.Texts()) EXPECT_FALSE(std::regex_search(text, unfinished)) << text;
    }

    /// The controls of a fight lie on the screen, are large enough for a thumb, and leave its middle free.
    void ExpectControlsInPlace() {
        const Vector2 screen{float(GetParam().Width), float(GetParam().Height)};
        // Sizes are given for a screen of 1334 x 750, and the tighter side decides. At 1024 x 768
        // that is min(0.768, 1.024), so the least radius of 44.9 becomes about 34.5 pixels.
        const float unit = std::min(screen.X / 1334, screen.Y / 750);
        // The first disc is no button but the middle of the screen, which has to stay free.
        std::vector<std::pair<Vector2, float>> discs = {{screen / 2, 120 * unit}};
        for (const char* name : {"AttackButton", "SkillButton1", "SkillButton2", "SkillButton3", "SkillButton4",
                                 "RecallButton", "MenuButton", "ShopButton", "AttackEmote", "DangerEmote"}) {
            const auto corners = Engine::Rectangle::Of(player.WaitFor(name)).WorldCorners();
            const Vector2 low{corners[0].X, corners[0].Y}, high{corners[2].X, corners[2].Y};
            // Half of the shorter side: an oblong button counts as the circle that fits into it.
            const float radius = std::min(high.X - low.X, high.Y - low.Y) / 2;
            EXPECT_GE(radius, 44.9f * unit) << name;
            EXPECT_TRUE(low.X > -1 && low.Y > -1 && high.X < screen.X + 1 && high.Y < screen.Y + 1) << name;
            // Two discs are apart when their middles are farther from each other than both radii
            // together, less one pixel for rounding. A button joins the list after its own check,
            // so it is not compared with itself.
            for (const auto& [middle, other] : discs)
                EXPECT_GT(((low + high) / 2 - middle).Magnitude(), radius + other - 1) << name;
            discs.emplace_back((low + high) / 2, radius);
        }
    }

    /// On a point of his team, with a target, eight effects and all that is written on the screen now and then.
    void FillTheScreen() {
        const auto point = (*Host().All<Game::Server::ServerResearchSpot>().begin())->CapturableObject();
        point->ChangeTeam(Tank().Team());
        Put(HostTank(), point->Position() + Vector3{3, 0, 0});
        // With his own tank as the target, both frames have to find room for the same eight
        // effects.
        Controller().SetSelectedUnit(Match().PlayerTank());
        for (const char* id : {"Scoped", "Boosted", "DugIn", "Marked", "Slowed", "Corrosion", "Bulwark", "Jamming"}) {
            const auto* effect =
                Engine::Resources::Load<Game::Core::ModifierSpecification>(std::string("GameData/Modifiers/") + id);
            HostTank().AddModifier(Engine::Require(effect), HostTank(), 1);
        }
        // Stays on until the test turns it off again, after both calls of ExpectApart.
        CachedPrefs::Game::ShowDebugOutput.Set(true);
        MessageController::Current().ShowMessage("Not ready yet");
        // Lasts 3 s, so the check for overlaps has to follow soon after the picture.
        MessageController::Current().ShowStatusMessage(
            {.VictimSpecificationId = point->SpecificationId(), .Type = StatusMessageType::Captured, .Duration = 3},
            nullptr);
        Look("full");
    }

    /// None covers another, nor does a text cover a text of the same part.
    void ExpectApart(std::initializer_list<const char*> names) {
        // Part refers to the caller's string literals and groups the graphics that belong
        // together.
        struct Piece {
            std::string_view Part;
            bool IsText;
            Engine::Rect Place;
        };
        std::vector<Piece> others;
        for (const char* name : names) {
            const SceneObject& part = Engine::Require(SceneObject::Find(name));
            // The rows of a scrolling part may reach beyond its window, so the part's own graphic
            // stands for the whole.
            const bool scrolls = part.GetComponent<Engine::Viewport>();
            for (const auto* graphic : part.GetComponentsInChildren<Engine::Graphic>()) {
                if (scrolls ? graphic->Object() != &part : graphic->Color().A == 0)
                    continue;  // that one only takes touches
                const auto corners = Engine::Rectangle::Of(*graphic->Object()).WorldCorners();
                const Vector3 size = corners[2] - corners[0];
                // One pixel is taken off each side, so that neighbours that merely touch do not
                // count as overlapping.
                const Piece piece{name,
                                  dynamic_cast<const Engine::Text*>(graphic) != nullptr,
                                  {corners[0].X + 1, corners[0].Y + 1, size.X - 2, size.Y - 2}};
                for (const Piece& other : others) {
                    // Within a part, a text may lie on its background but not on another text.
                    // Between parts, everything counts.
                    if (piece.Part == other.Part && !(piece.IsText && other.IsText)) continue;
                    EXPECT_FALSE(Overlap(piece.Place, other.Place))
                        << graphic->Object()->Name() << " of " << name << " lies on " << other.Part;
                }
                others.push_back(piece);
            }
        }
    }
};

TEST_P(LayoutTest, NothingShowsAnIdOrLiesOutOfReach) {
    player.Lobby().Settings().TeamSize = 4;
    player.EnterMatch();
    Engine::Screen::Width = GetParam().Width;
    Engine::Screen::Height = GetParam().Height;
    CachedPrefs::Language::SelectedLanguageCode.Set(GetParam().Language);
    OfferDrones({"Wasp", ""});
    Look("drones");
    player.Tap("ConfirmDroneButton");
    ExpectControlsInPlace();

    HostTank().SetCredits(1500);
    player.Tap("ShopButton");
    player.Tap("AttachmentSlot");
    player.Tap("ShopLevel1/BuyButton");
    Look("shop");
    player.Tap("ConsumableSlot");
    player.Tap("ConsumableOffer/BuyButton");
    Look("shop-consumables");
    player.Tap("ShopCloseButton");

    Host().StartMatch();
    float place = 0;
    for (const auto& tank : Host().Tanks()) {
        // The counter runs on across both teams, so no two tanks share a Z: the first stands at
        // -6, the next at -2, then 2, and so on. The teams face each other 22 apart.
        tank->SetPosition(square + Vector3{tank->Team() == Tank().Team() ? 0.f : 22.f, 0, 4 * place++ - 6});
    }
    player.Wait(1);
    player.Tap("AttackButton");
    player.Tap("SkillButton1");
    player.Wait(0.6f);
    Look("fight");
    EXPECT_LE(DrawCalls(), 25u);

    MakePeace();
    Put(HostTank(), Host().GetSpawnLocationForTeam(Tank().Team())->Position());
    // He may have fallen in the fight, and what follows needs a living tank.
    player.WaitUntil([] { return Tank().IsAlive(); }, 30);
    FillTheScreen();
    ExpectApart({"PlayerInfoFrame", "TargetInfoFrame", "CaptureBar", "Figures", "SystemMessages", "StatusMessages",
                 "ResearchOffers", "JoystickBase", "Emotes", "MatchInfoBox"});
    ChooseControls(ControlType::Touch);
    player.Wait(0.5f);
    // Asked again with the other controls. The short-lived messages are among the parts left out
    // here.
    ExpectApart({"PlayerInfoFrame", "TargetInfoFrame", "Figures", "ResearchOffers", "Emotes"});
    ChooseControls(ControlType::Thumb);
    CachedPrefs::Game::ShowDebugOutput.Set(false);
    player.Tap("MenuButton");
    Look("menu");
    player.Tap("AttributesButton");
    Look("attributes");
    player.Tap("AttributesCloseButton");
    player.Tap("PlayerInfoFrame");
    Look("modifiers");
    HudManager::Current().CloseLastPopUp();
    Open("SurrenderButton");
    Look("question");
    player.Tap("NegativeButton");
    Open("SettingsButton");
    for (const std::string tab : {"Controls", "Display", "Sound", "Language", "Account"}) {
        player.Tap(tab + "Tab");
        Look("settings-" + tab);
    }
    player.Tap("SettingsCloseButton");

    GetKilled();
    player.WaitFor("DeathRecapButton");
    player.Tap("DeathRecapButton");
    Look("recap");
    Open("MatchStatsButton");
    Look("scoreboard");
    // Holds in both directions: in Russian no " Bot" may be left, and in English there has to be
    // one.
    EXPECT_EQ(player.TextOf("Scoreboard").find(" Bot") == std::string::npos, GetParam().Language == std::string("ru"));
    player.Tap("OpenProfile");
    Look("profile");
    Win();
    player.Wait(1);
    Look("summary");
}

// GoogleTest accepts only letters, digits and underscores here, which gives names like en1280.
const auto nameOfDevice = [](const auto& test) {
    return Engine::Format("{0}{1}", test.param.Language, test.param.Width);
};
INSTANTIATE_TEST_SUITE_P(, LayoutTest, testing::Values(Device{1280, 720, "en"}, Device{1024, 768, "ru"}), nameOfDevice);
// The prefix lets a filter pick or leave out these further devices, while the two above already
// cover both languages.
INSTANTIATE_TEST_SUITE_P(Long, LayoutTest,
                         testing::Values(Device{1280, 720, "ru"}, Device{1024, 768, "en"}, Device{1560, 720, "en"},
                                         Device{1680, 720, "en"}, Device{1680, 720, "ru"}),
                         nameOfDevice);

}  // namespace

}  // namespace Vornholt::UI
