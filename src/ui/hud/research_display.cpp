// Research belongs to the team: its points, its progress, and what a player can buy at a research spot.
#include <algorithm>
#include <cmath>

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/data_context_service_impl.h"
#include "client/context/generic_view_model.h"
#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/core/text.h"
#include "engine/math/scalar.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "game/client/objects/client_control_point.h"
#include "game/client/objects/client_objectives.h"
#include "nls/nls_string_resource.h"
#include "protocol/match/server_to_client/research.h"
#include "ui/framework/abstract_list_item.h"
#include "ui/framework/interface_resources.h"
#include "ui/framework/view.h"
#include "ui/hud/control_init.h"
#include "ui/hud/hud_context.h"
#include "ui/widgets/list_view.h"
#include "ui/widgets/show_icon.h"
#include "ui/widgets/tooltip_anchor.h"

namespace Vornholt::UI {

using Common::ResearchType;
using Game::Client::ClientMapService;
using Game::Core::ResearchSkillSpecification;

namespace {

/// Research that raises a number of the team.
struct Upgrade {
    ResearchType Type;
    int32_t ClientMapService::*Reached;
    int32_t FirstLevel;  // what `Reached` is while the team has level 1
};

// Types missing from this table are no upgrades: ResearchItem gives them level -1 and never sees
// them as complete. The count of sentries starts one higher than the levels, so a SentryCount of 3
// and a SentryLevel of 2 both come out as level 2.
constexpr Upgrade upgrades[] = {
    {ResearchType::UpgradeSentryCount, &ClientMapService::SentryCount, 1},
    {ResearchType::UpgradeSentryLevel, &ClientMapService::SentryLevel, 0},
    {ResearchType::UpgradeControlPoints, &ClientMapService::ControlPointLevel, 0},
    {ResearchType::UpgradeObserverSpots, &ClientMapService::ObserverSpotLevel, 0},
    {ResearchType::UpgradeResearchStations, &ClientMapService::ResearchStationLevel, 0},
};

// Looks only at the state of the spot, not at the price or at how far an upgrade has come;
// ResearchItem sees to those.
bool CanBeUsedAt(const Game::Client::ClientResearchSpot& spot, ResearchType type) {
    // Null when the spot's object is no control point, and then both sentry skills below are
    // refused.
    const auto point = std::dynamic_pointer_cast<Game::Client::ClientControlPoint>(spot.CapturableObject());
    switch (type) {
        case ResearchType::Skill:
        case ResearchType::SkillGlobalScan:
            return !spot.SkillActive();
        case ResearchType::SkillBuildSentry:
            return point && point->HasFreeSentrySlots() && point->CaptureLevel() == 0;
        case ResearchType::SkillSentryInvulnerability:
            return point && point->SentriesActive;
        default:
            // Upgrades come here: they change the whole team, so the state of a single spot does
            // not hold them back.
            return true;
    }
}

}  // namespace

class ResearchDisplay final : public Component {
public:
    Ref<Engine::Text> TextComponent;

    void OnFrame() override {
        // The sign is dropped, so -3 points would read 3.
        TextComponent->SetContent(std::to_string(Engine::ToInt(std::abs(MatchClient().ResearchPoints))));
    }

    static void Fields(auto&& f) { f(Member<&ResearchDisplay::TextComponent>); }
};

/// How far the team has come towards its next automatic research.
struct ResearchProgressViewModel final : GenericViewModel {
    float ProgressValue = 0;
    std::string LevelText;

    static void Fields(auto&& f) {
        f(Extends<ResearchProgressViewModel, GenericViewModel>);
        f(Member<&ResearchProgressViewModel::ProgressValue>);
        f(Member<&ResearchProgressViewModel::LevelText>);
    }
};

// The service's event leads to ReadState, which copies the team's state into the view model and
// announces it; the bindings then carry the values to image and text.
class ResearchProgressControl final : public ViewBehaviour<ResearchProgressViewModel> {
public:
    Ref<Engine::Image> ProgressImage;
    Ref<Engine::Text> LevelText;

    void SetResearchProgressDataService(Game::Client::DataContextServiceImpl& service) {
        // The callback uses `this`, so the subscription is kept as a member of the control.
        dataChanged_ = service.ResearchProgressDataChanged.Subscribe([this] { ReadState(); });
    }

    static void Fields(auto&& f) {
        f(Extends<ResearchProgressControl, ViewBehaviour>);
        f(Member<&ResearchProgressControl::ProgressImage>);
        f(Member<&ResearchProgressControl::LevelText>);
    }

private:
    void CreateBindings() override {
        Bind<float>("ProgressValue", [this](float share) { ProgressImage->SetFillAmount(share); });
        Bind<std::string>("LevelText", [this](const std::string& level) { LevelText->SetContent(WordsFor(level)); });
    }

    /// The server sends a number, or "MAX" when no further research will come.
    static std::string WordsFor(const std::string& level) {
        // The view model's text is empty until a state has been read, and then the label stays
        // blank instead of naming a level without a number.
        if (level.empty()) return {};
        if (level == "MAX") return NLS::Localize("hud.research.complete");
        return Engine::Format(NLS::Localize("hud.research.level"), level);
    }

    void ReadState() {
        const auto& state = ClientContext::Current().DataContext.ResearchState;
        // Without a state the display keeps what it showed last.
        if (!state) return;
        // Caps a share above 1, so 1.2 fills the image just as 1 does. Nothing is cut off at the
        // lower end.
        ViewModel()->ProgressValue = std::min(state->ResearchProgressPercentage, 1.f);
        ViewModel()->LevelText = Engine::Format("{0}", state->ResearchProgressLevel);
        // Announced once, after both fields are set, so that the bar and the level belong to the
        // same state.
        ViewModel()->NotifyViewModelChanged();
    }

    Engine::Subscription dataChanged_;
};

class ResearchProgressControllerInit final : public Component {
public:
    Ref<GenericPlaceholder> PlaceHolder;

    // Connects the control inside the placeholder with the data service. Until this has run, the
    // control is subscribed to nothing.
    void OnStart() override {
        ControlIn<ResearchProgressControl>(
            *PlaceHolder, "ResearchProgressControl must contain ResearchProgressController ObjectTemplate.")
            .SetResearchProgressDataService(ClientContext::Current().DataServices());
    }

    static void Fields(auto&& f) { f(Member<&ResearchProgressControllerInit::PlaceHolder>); }
};

/// Shows a `const ResearchSkillSpecification*`.
class ResearchItem final : public AbstractListItem {
public:
    Ref<Engine::Image> Icon;
    Ref<Engine::Text> BuySellText, PriceText;
    Ref<Engine::Button> BuyButton;
    Ref<SceneObject> PriceBox;  // hidden when an upgrade has reached its end
    Ref<UI::TooltipAnchor> TooltipAnchor;

    // The data must hold exactly this pointer type, const included, or any_cast throws. The row
    // keeps the pointer without owning it, so the specification has to outlive its use here.
    void PopulateUI(const std::any& data) override {
        research_ = std::any_cast<const ResearchSkillSpecification*>(data);
        TooltipAnchor->SetProvider(research_);
    }

    // A row has no selected state, as buying goes through its own button.
    void SetSelected(bool) override {}

    void OnResearchBuy() {
        // The press that called up the tooltip must not buy as well.
        if (!TooltipAnchor->LongPressTriggered()) RequirePlayerTank().BuyResearch(Engine::Require(research_).Id);
    }

    // Points, levels and the spot can change while the row stays the same, so everything is worked
    // out again each frame. A row without data yet is left alone.
    void OnFrame() override {
        if (!research_) return;
        const ClientMapService& match = MatchClient();
        const Upgrade* upgrade = std::ranges::find(upgrades, research_->Type, &Upgrade::Type);
        const bool isUpgrade = upgrade != std::end(upgrades);
        // With a SentryCount of 3 this is 3 - 1 = 2; for research that is no upgrade it is -1.
        const int32_t level = isUpgrade ? match.*upgrade->Reached - upgrade->FirstLevel : -1;  // from 0
        // Compares the raw number of the team, not `level`: with MaxNumUpgrades at 3, a
        // SentryCount of 3 is the end, although its level is 2.
        const bool isComplete = isUpgrade && match.*upgrade->Reached >= research_->MaxNumUpgrades;
        const auto spot = RequirePlayerTank().CurrentResearchSpot();

        ShowIcon(*Icon, research_->GetLevelIcon(level));
        // The text names the level that buying would bring, counted from 1. Level 0 is the team's
        // first, so it offers 2; research that is no upgrade has -1 and gives 1.
        BuySellText->SetContent(Engine::FormatLocal(NLS::Localize(research_->ShortDescription), level + 2));
        PriceText->SetContent(Engine::FormatLocal("{0}", research_->Price()));
        // A price equal to the points still counts as affordable. The colour is the only thing
        // here that depends on it; the button below does not look at the points.
        PriceText->SetColor(research_->Price() <= match.ResearchPoints
                                ? Game::Client::NamedColors::White
                                : UserInterfaceResources::Instance()->Interface.NotEnoughCreditsColor);
        PriceBox->SetActive(!isComplete);
        // `spot` is tested first because the tank may stand at none, and CanBeUsedAt needs one.
        BuyButton->SetInteractable(!isComplete && spot && CanBeUsedAt(*spot, research_->Type));
    }

    static void Fields(auto&& f) {
        f(Member<&ResearchItem::Icon>);
        f(Member<&ResearchItem::BuySellText>);
        f(Member<&ResearchItem::PriceText>);
        f(Member<&ResearchItem::BuyButton>);
        f(Member<&ResearchItem::PriceBox>);
        f(Member<&ResearchItem::TooltipAnchor>);
    }

private:
    const ResearchSkillSpecification* research_ = nullptr;
};

/// Offers the research of the spot at which the player's tank stands.
class ResearchList final : public Game::Client::ClientBehaviour {
public:
    Ref<ListView> List;
    Ref<Engine::Rectangle> ThumbPlace, TouchPlace;  // for the control types with and without joystick

    void OnPlayerTankCreated() override {
        // The event belongs to the tank, so there is nothing to listen to before it exists. From
        // then on Show gets each new offer.
        RequirePlayerTank().OnAvailableResearchChanged.Add(this, &ResearchList::Show);
    }

    /// A wreck can buy nothing, and the list would lie under the respawn menu.
    void OnFrame() override {
        // `hasOffers_` remembers the last offer, so the list can come back after a respawn without
        // a new event. The tank is tested before it is asked whether it is alive.
        List->Object()->SetActive(hasOffers_ && PlayerTank() && PlayerTank()->IsAlive());
        // Read each frame, so a change of the control type during the match moves the list at
        // once. Every type other than Thumb uses the touch place.
        const bool hasJoystick = CachedPrefs::Controls::ControlType() == Game::Client::ControlType::Thumb;
        const Engine::Rectangle& place = hasJoystick ? *ThumbPlace : *TouchPlace;
        Engine::Rectangle& list = Engine::Rectangle::Of(*List->Object());
        list.SetAnchoredPosition(place.AnchoredPosition());
        list.SetSizeDelta(place.SizeDelta());
    }

    static void Fields(auto&& f) {
        f(Member<&ResearchList::List>);
        f(Member<&ResearchList::ThumbPlace>);
        f(Member<&ResearchList::TouchPlace>);
    }

private:
    void Show(const ClientTank::ResearchList& offered) {
        std::vector<ListObject> rows;
        // Null entries are dropped, since ResearchItem reads through its pointer. An offer of
        // nothing but nulls therefore counts as empty and hides the list.
        std::ranges::copy_if(offered, std::back_inserter(rows), [](const auto* research) { return research; });
        // Has to be asked before the rows are moved away below.
        hasOffers_ = !rows.empty();
        List->Object()->SetActive(hasOffers_);
        List->SetObjects(std::move(rows));
    }

    bool hasOffers_ = false;
};

namespace {

static_assert(Engine::Registered<ResearchDisplay, ResearchProgressViewModel, ResearchProgressControl,
                                 ResearchProgressControllerInit, ResearchItem, ResearchList>);
const Engine::AnimationOperation buy("OnResearchBuy", &ResearchItem::OnResearchBuy);

}  // namespace

}  // namespace Vornholt::UI
