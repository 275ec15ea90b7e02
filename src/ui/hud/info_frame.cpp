// The panels with the details of the player's tank and of the unit that he has selected.
#include "client/context/client_statics.h"
#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/core/text.h"
#include "engine/math/scalar.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "game/client/control/tank_player_controller.h"
#include "game/core/modifiers/modifier_specification.h"
#include "nls/english_names.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/hud_manager.h"
#include "ui/hud/modifier_info.h"
#include "ui/hud/unit_frame.h"
#include "ui/widgets/list_view.h"

namespace Vornholt::UI {

using Engine::ToInt;

namespace {

/// Items and components are left out: the shop shows those.
ModifierList ShownModifiersOf(const ClientDestructibleObject& unit) {
    using enum Game::Core::ModifierCategory;
    // Keeps the order of the unit's own list. The icons and the pop-up both build on this
    // function, which is why an icon's index also fits the pop-up's list.
    ModifierList shown;
    for (const auto& modifier : unit.Modifiers()) {
        const auto category = modifier->Specification.ModifierCategory();
        if (modifier->Specification.ShowInInfoFrames() && category != Upgrade && category != Component) {
            shown.push_back(modifier);
        }
    }
    return shown;
}

std::string NameOf(ClientDestructibleObject& unit) {
    // Only a tank carries the name of a player; anything else shows the name from its
    // specification.
    if (!unit.AsTank()) return unit.SpecificationName();
    return Game::Client::ClientStatics::RemoveSuffix(
        NLS::LocalizePlayerName(MatchClient().GetPlayerNameById(unit.Owner())));
}

void ShowPoints(Engine::Slider& bar, Engine::Text& text, int32_t current, int32_t maximum) {
    // The maximum goes first, so that a slider which clamps would not cut a new value of 150 down
    // to an old maximum of 100.
    bar.SetMaximum(static_cast<float>(maximum));
    bar.SetValue(static_cast<float>(current));
    text.SetContent(std::to_string(current) + " / " + std::to_string(maximum));
}

}  // namespace

// Shows the details of one unit, its target. Name, points and score are read anew each frame,
// while the modifier icons are rebuilt only when the target reports a change.
class InfoFrame final : public Component {
public:
    // The plus icon takes one of these places when there are too many modifiers.
    int32_t MaxNumDisplayedModifiers = 5;
    Ref<UnitFrame> TankUnitFrame;
    Ref<Engine::Slider> HullPointsBar, EnergyPointsBar;
    Ref<Engine::Image> HullPointsImage, EnergyPointsImage;  // their fills
    Ref<Engine::Text> UnitNameText, HullPointsText, EnergyPointsText;
    Ref<Engine::Text> ScoreText;               // kills, deaths and assists of a tank
    Ref<Engine::Text> CreditsText;             // of a tank; optional
    Ref<Engine::Text> EnergyBesideTokensText;  // a number, where the bar shows tokens; optional
    Ref<ListView> ModifierList;
    Ref<SceneObject> PlusIcon;  // stands for the modifiers that have no room

    const std::shared_ptr<ClientDestructibleObject>& TargetUnit() const { return target_; }

    /// Without a target the frame hides.
    void SetTargetUnit(std::shared_ptr<ClientDestructibleObject> target) {
        target_ = std::move(target);
        // Ended before the test for null, so that a hidden frame no longer hears from its former
        // target.
        modifiersChanged_.Reset();
        Object()->SetActive(target_ != nullptr);
        if (!target_) return;
        TankUnitFrame->SetUnit(target_);
        UnitNameText->SetColor(Game::Client::ClientStatics::GetTeamColor(target_->Team()));
        const bool isFriend = target_->Team() == MatchClient().PlayerTeam();
        // `SideColor` separates the player's own tank from his team mates. Everything else gets
        // the opponents' colour here, even a unit without a team, for which `SideColor` would give
        // another.
        HullPointsImage->SetColor(isFriend ? SideColor(*target_) : Configuration().OtherTeamColor);
        modifiersChanged_ = target_->OnChangeAttributeModifiersEvent.Subscribe([this](auto&) { ShowModifiers(); });
        // The event reports only later changes, so the icons are filled once by hand; `OnFrame`
        // does the same for the texts and bars, which would otherwise show the former target until
        // the next frame.
        ShowModifiers();
        OnFrame();
    }

    void OnFrame() override {
        if (!target_) return;
        UnitNameText->SetContent(NameOf(*target_));  // the player may change his language
        // What still lives never reads 0.
        const float hull = target_->HullPoints();
        // With 0.3 points left, a conversion to 0 is raised to 1; with exactly 0 points it stays
        // 0.
        ShowPoints(*HullPointsBar, *HullPointsText, std::max(ToInt(hull), hull > 0 ? 1 : 0),
                   ToInt(target_->MaxHullPoints()));
        ShowEnergy(target_->AsUnit());
        // Null for anything but a tank, which leaves the credits and the score blank.
        const Game::Core::ITank* tank = target_->AsTank();
        if (CreditsText) CreditsText->SetContent(tank ? std::to_string(ToInt(tank->Credits())) : "");
        ScoreText->SetContent(tank ? Engine::Format("{0} / {1} / {2}", tank->Kills(), tank->Deaths(), tank->Assists())
                                   : "");
    }

    static void Fields(auto&& f) {
        f(Member<&InfoFrame::MaxNumDisplayedModifiers>);
        f(Member<&InfoFrame::TankUnitFrame>);
        f(Member<&InfoFrame::HullPointsBar>);
        f(Member<&InfoFrame::EnergyPointsBar>);
        f(Member<&InfoFrame::HullPointsImage>);
        f(Member<&InfoFrame::EnergyPointsImage>);
        f(Member<&InfoFrame::UnitNameText>);
        f(Member<&InfoFrame::HullPointsText>);
        f(Member<&InfoFrame::EnergyPointsText>);
        f(Member<&InfoFrame::ScoreText>);
        f(Member<&InfoFrame::CreditsText>);
        f(Member<&InfoFrame::EnergyBesideTokensText>);
        f(Member<&InfoFrame::ModifierList>);
        f(Member<&InfoFrame::PlusIcon>);
    }

private:
    // Shows either tokens or energy in the same bar. The unit is null for a target that is no
    // unit, and the maximum of 0 then hides the bar.
    void ShowEnergy(const Game::Core::IUnit* unit) const {
        const bool hasTokens = unit && unit->ShowTokenResource();
        const float maximum = !unit ? 0 : hasTokens ? unit->MaxTokens() : unit->MaxEnergyPoints();
        EnergyPointsBar->Object()->SetActive(maximum > 0);
        if (EnergyBesideTokensText) {
            EnergyBesideTokensText->Object()->SetActive(hasTokens);
            // `hasTokens` implies a unit, so the pointer needs no test of its own.
            if (hasTokens) EnergyBesideTokensText->SetContent(std::to_string(ToInt(unit->EnergyPoints())));
        }
        // Beyond this line the unit is not null and the division below has a divisor above zero.
        if (!(maximum > 0)) return;
        const float current = hasTokens ? unit->Tokens() : unit->EnergyPoints();
        ShowPoints(*EnergyPointsBar, *EnergyPointsText, ToInt(current), ToInt(maximum));
        // The colour of tokens follows their share: 3 of 4 evaluates the gradient at 0.75.
        EnergyPointsImage->SetColor(hasTokens ? unit->TokenColor().Evaluate(current / maximum)
                                              : Configuration().EnergyColor);
    }

    // Needs a target. Both ways here ensure one: `SetTargetUnit` returns early without it, and the
    // subscription ends when the target goes.
    void ShowModifiers() const {
        auto modifiers = ShownModifiersOf(*target_);
        const bool areTooMany = std::ssize(modifiers) > MaxNumDisplayedModifiers;
        // With a limit of 5, seven modifiers leave four icons and the plus, while exactly five all
        // show. The lower bound of 0 keeps a limit of 0 from turning into a huge unsigned size.
        // Cutting at the end keeps the indices of the remaining icons.
        if (areTooMany) modifiers.resize(static_cast<size_t>(std::max(MaxNumDisplayedModifiers - 1, 0)));
        PlusIcon->SetActive(areTooMany);
        ModifierList->SetObjects({modifiers.begin(), modifiers.end()});
    }

    // Shared, so the object stays in memory for as long as the frame shows it.
    std::shared_ptr<ClientDestructibleObject> target_;
    // The handler captures the frame itself, so the subscription is held as a member and must not
    // outlive it.
    Engine::Subscription modifiersChanged_;
};

// Feeds the two frames, one with the player's tank and one with the selected unit, and opens the
// pop-up that explains their modifiers.
class InfoFrameManager final : public Game::Client::ClientBehaviour {
public:
    Ref<InfoFrame> PlayerInfoFrame, TargetInfoFrame;
    Ref<ModifierInfo> ModifierInfoPopUp;

    void OnStart() override {
        ClientBehaviour::OnStart();
        // Both frames start hidden; this one appears when the player's tank is created, the other
        // with a selection.
        PlayerInfoFrame->SetTargetUnit(nullptr);
        TargetInfoFrame->SetTargetUnit(nullptr);
        selectionChanged_ = Game::Client::TankPlayerController::Current().OnSelectedUnitChanged.Subscribe(
            [this](const auto& unit) { TargetInfoFrame->SetTargetUnit(unit); });
        for (const auto& frame : {PlayerInfoFrame, TargetInfoFrame}) {
            // The lambda copies `frame`, because the loop variable is gone by the time of a click.
            // It asks for the target only then, so it explains the unit shown at that moment.
            iconsClicked_.push_back(frame->ModifierList->OnItemSelected.Subscribe(
                [this, frame](int index) { OpenModifierPopUp(frame->TargetUnit().get(), index); }));
        }
    }

    void OnPlayerTankCreated() override { PlayerInfoFrame->SetTargetUnit(PlayerTank()); }
    // Passes no icon, so the pop-up opens without selecting a modifier.
    void OnPlayerModifiersClicked() { OpenModifierPopUp(PlayerInfoFrame->TargetUnit().get()); }
    void OnTargetModifiersClicked() { OpenModifierPopUp(TargetInfoFrame->TargetUnit().get()); }

    static void Fields(auto&& f) {
        f(Member<&InfoFrameManager::PlayerInfoFrame>);
        f(Member<&InfoFrameManager::TargetInfoFrame>);
        f(Member<&InfoFrameManager::ModifierInfoPopUp>);
    }

private:
    /// Explains the one whose icon was clicked, if any.
    void OpenModifierPopUp(const ClientDestructibleObject* unit, int clickedIcon = -1) const {
        // Built anew at the click and without the frame's limit, so the pop-up also gets the
        // modifiers behind the plus icon. No unit or no modifier to show means no pop-up.
        const UI::ModifierList shown = unit ? ShownModifiersOf(*unit) : UI::ModifierList();
        if (shown.empty()) return;
        ModifierInfoPopUp->SetModifier(shown);
        HudManager::Current().OpenPopUp(*ModifierInfoPopUp->Object());
        // The icons are the start of this list: of seven modifiers and four icons, icon 2 is also
        // element 2 here. The default of -1 skips the selection.
        if (clickedIcon >= 0) ModifierInfoPopUp->Select(Engine::At(shown, clickedIcon)->Specification);
    }

    Engine::Subscription selectionChanged_;
    // Holds the click subscriptions of both frames, since their handlers use this object.
    std::vector<Engine::Subscription> iconsClicked_;
};

namespace {

static_assert(Engine::Registered<InfoFrame, InfoFrameManager>);
const Engine::AnimationOperation infoFrameOperations[] = {
    {"OnPlayerModifiersClicked", &InfoFrameManager::OnPlayerModifiersClicked},
    {"OnTargetModifiersClicked", &InfoFrameManager::OnTargetModifiersClicked}};

}  // namespace

}  // namespace Vornholt::UI
