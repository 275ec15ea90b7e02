#include "engine/core/text.h"
#include "engine/device/window.h"
#include "ui/framework/layout_world.h"
#include "ui/framework/message_pop_ups.h"
#include "ui/framework/squad.h"
#include "ui/widgets/custom_canvas_scaler.h"

// `PICTURES=/tmp ./test ui/widgets` leaves a picture of all parts on each shape of screen.
namespace Vornholt::UI {

namespace {

constexpr const char* allParts = R"(
  <object template="UserInterface/Backdrop"/>
  <object name="MainContent"><Rectangle/>
    <object template="UserInterface/Panel" title="ui.name.title" place="FillLeft" at="16 0" size="400 -32">
      <object template="UserInterface/Label" text="ExitAppContent.Static"/>
      <object template="UserInterface/Value" bind="Leader.Name" look="heading name"/>
      <object template="UserInterface/TextField" hint="ui.name.hint"/>
      <object template="UserInterface/TextField" bind="Leader.Name"/>
      <object template="UserInterface/Toggle" text="ui.filter.online" bind="IsOpen"/>
      <object template="UserInterface/Slider" bind="Volume"/>
      <object template="UserInterface/ProgressBar" value="Volume" label="Motto" size="0 22"/>
      <object template="UserInterface/Row"><object template="UserInterface/Amount" bind="Credits"/>
        <object template="UserInterface/Amount" icon="BraskPoints" bind="Page"/><object template="UserInterface/Spinner" size="40 40"/></object>
      <object template="UserInterface/InfoBox" text="FriendListAllEmptyInfo.Static"/>
      <object template="UserInterface/List" elements="Pilots" row="Test/Row" size="0 60"><LayoutElement FlexibleHeight="1"/></object>
    </object>
    <object template="UserInterface/Column" place="FillRight" at="-16 0" size="886 -32" spacing="10">
      <object template="UserInterface/Row">
        <object template="UserInterface/Button" text="ui.text.send" kind="main" size="160 56"/>
        <object template="UserInterface/Button" text="uiAccept.Static" size="150 56"/>
        <object template="UserInterface/Button" text="uiReject.Static" kind="danger" size="150 56"/>
        <object template="UserInterface/Button" text="LeaveButtonLabel.Static" size="150 56"><Button Interactable="false"/></object>
        <object template="UserInterface/BuyButton" text="GenericSelectionButtonBuy.Static" price="Credits" click="LeaveCommand"/>
      </object>
      <object template="UserInterface/Row">
        <object template="UserInterface/Tile" icon="Shop" text="VornholtShopTitle.Static"><object template="UserInterface/Badge" count="Pilots.Count"/></object>
        <object template="UserInterface/Tile" icon="Garage" text="LeaderboardTitleLabel.Static" kind="plain"/>
        <object template="UserInterface/IconButton" icon="Settings"/><object template="UserInterface/IconButton" kind="danger"/>
        <object template="UserInterface/Strip" elements="Pilots" row="Test/Cell" size="440 104"/>
      </object>
      <object template="UserInterface/TabBar" bind="Page"><TabBarControl>
        <Tab Label="MissionScreenTitle.Static" Icon="UserInterface/Icons#Mission"/><Tab Label="RewardsScreenTitle.Static" Icon="UserInterface/Icons#Gift"/>
        <Tab Label="NewsScreenTitleLabel.Static"/></TabBarControl></object>
      <object template="UserInterface/Filters/Tier" bind="Filter"/><object template="UserInterface/Filters/Module" bind="Filter"/>
      <object template="UserInterface/Filters/Bundle" bind="Filter"/><object template="UserInterface/Filters/Tank" bind="Filter"/>
      <object template="UserInterface/Filters/Upgrades" bind="Filter"/><object template="UserInterface/Filters/Friends" bind="Filter"/>
      <object template="UserInterface/Carousel" elements="Pilots" row="Test/Cell" cell="210 72" spacing="11 0" size="0 100"/>
    </object>
  </object>)";

struct Shape {
    const char *Name, *Language;
    int Width, Height;
};

class GalleryTest : public LayoutWorld, public testing::WithParamInterface<Shape> {
protected:
    GalleryTest() {
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        Engine::Window::Open(
            {.Title = "Gallery", .Width = GetParam().Width, .Height = GetParam().Height, .DrawsEveryFrame = false});
        NLS::NLSAdapter::LocalizationManager().SetPrimaryLanguageCode(GetParam().Language);
    }
    ~GalleryTest() override { Engine::Window::Close(); }

    void Look(const std::string& name) const {
        Step(3);
        for (const auto* text : Canvas->Object()->GetComponentsInChildren<Engine::Text>()) {
            const Vector2 middle = MiddleOf(*text->Object());
            const bool scrolls = text->Object()->GetComponentInParent<Engine::Viewport>();
            EXPECT_TRUE(scrolls ||
                        (Engine::Rect{0, 0, float(GetParam().Width), float(GetParam().Height)}.Contains(middle)))
                << text->Content() << " lies outside the screen";
        }
        if (const char* folder = std::getenv("PICTURES")) {
            WritePicture(Engine::Window::Capture(), Engine::Format("{0}/{1}_{2}.png", folder, name, GetParam().Name));
        }
    }
    SceneObject& Overlay(const std::string& layout, const BindingSource& viewModel) const {
        SceneObject& shown = *Instantiate(*Engine::Resources::Load<SceneObject>(layout), &Named("MainContent"));
        View::Show(shown, viewModel);
        return shown;
    }
};

}  // namespace

TEST_P(GalleryTest, AllPartsStayOnTheScreen) {
    const auto squad = std::make_shared<Squad>();
    squad->Leader = std::make_shared<Pilot>("<size=99>Механик with a name that is far too long for its place");
    squad->Pilots = PilotsNamed({"Ann", "Bob", "Cyd", "Dee", "Eve", "Fox", "Gus", "Hal", "Ivy", "Jo"});
    squad->Motto = "620 / 1000";
    squad->Volume = 0.62f;
    squad->Credits = 4500;
    squad->IsOpen = true;
    squad->Filter = Common::FilterAttribute::Tier02;
    AddTemplate("Test/Row", R"(<object template="UserInterface/Value" bind="Name" look="body name"/>)");
    AddTemplate("Test/Cell", R"(<object><Rectangle Size="120 100"/><Image style="card"/><View/>
        <object template="UserInterface/Value" bind="Name" look="heading centered" place="Fill" size="0 0"/></object>)");
    Show(allParts, squad);
    auto& scaler = *Canvas->Object()->AddComponent<CustomCanvasScaler>();
    scaler.SetEnabled(false);
    scaler.MainContent = &The<Engine::Rectangle>("MainContent");
    scaler.SetEnabled(true);
    Look("parts");

    const auto question = std::make_shared<GenericMessagePopUpViewModel>(
        "Connection lost", NLS::Localize("PurchaseBattlePointsPopUpContent.Static"), "Yes", nullptr, "No", nullptr);
    question->IsError = true;
    SceneObject& popUp = Overlay("UserInterface/PopUps/GenericMessage", question);
    Look("message");
    Destroy(&popUp);

    const auto step = std::make_shared<TutorialHighlightViewModel>();
    step->ClickableWorldObjectName = "Tile";
    step->TutorialMessageResourceId = "TankLevel2TutorialStep9.Static";
    step->ShowTopMessageBox = step->ShowLeftArrow = step->ShowRightArrow = step->ShowBottomArrow = true;
    step->ShowBottomMessageBox = true;
    Overlay("UserInterface/Highlights/TutorialHighlight", step);
    Overlay("UserInterface/Highlights/TutorialNarration", step);
    Look("tutorial");
}

INSTANTIATE_TEST_SUITE_P(, GalleryTest,
                         testing::Values(Shape{"16to9", "en", 1280, 720}, Shape{"19to9", "ru", 1560, 720},
                                         Shape{"4to3", "ru", 1024, 768}),
                         [](const auto& info) { return info.param.Name; });

}  // namespace Vornholt::UI
