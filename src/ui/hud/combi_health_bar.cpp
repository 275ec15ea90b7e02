#include "ui/hud/combi_health_bar.h"

#include "client/context/cached_prefs.h"
#include "engine/core/field_table.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/hud/hud_context.h"
#include "ui/widgets/show_icon.h"

namespace Vornholt::UI {

class SimplePlayerInformation final : public PlayerInformation {
public:
    Ref<Engine::Text> PlayerName;
    Ref<Engine::Image> TankLevel;

    PlayerInformation& ChangeDisplayedName(const std::string& name) override {
        PlayerName->SetContent(name);
        return *this;
    }

    PlayerInformation& ChangeTankLevel(int32_t level) override {
        ShowIcon(*TankLevel, ClientContext::Current().GetTankLevelIcon(level));
        return *this;
    }

    void OnFrame() override { PlayerName->SetEnabled(CachedPrefs::Game::ShowUnitAccountNames()); }

    static void Fields(auto&& f) {
        f(Member<&SimplePlayerInformation::PlayerName>);
        f(Member<&SimplePlayerInformation::TankLevel>);
    }
};

namespace {

const Engine::Register<CombiHealthBar, StatusBar, PlayerInformation, SimplePlayerInformation> registered;

template <class Part>
void StandInIfMissing(Ref<Part>& part, SceneObject& object) {
    if (!part) part = object.AddComponent<Part>();
}

}  // namespace

CombiHealthBar& CombiHealthBar::Init(IClientDestructibleObject& unit, const std::string& playerName, bool playersTeam) {
    unit_ = Game::Client::Shared(unit);
    canvasGroup_ = Object()->GetComponent<Engine::CanvasGroup>();
    for (Ref<StatusBar>* bar : {&healthBar_, &energyBar_, &tokenBar_}) StandInIfMissing(*bar, *Object());
    StandInIfMissing(playerInfo_, *Object());

    const SceneObject& authored = *unit.Specification().HealthBarObjectTemplate;
    offset_ = authored.LocalPosition();
    rotation_ = authored.LocalRotation();
    Object()->SetParent(unit.UnitObject());
    if (auto* canvas = Object()->GetComponent<Engine::Canvas>())
        canvas->SetSortingOrder(unit.Mine() ? 2 : unit.AsTank() ? 1 : 0);

    playerInfo_->ChangeDisplayedName(playerName);
    if (const Game::Core::ITank* tank = unit.AsTank()) playerInfo_->ChangeTankLevel(tank->Level());
    healthBar_->Reset();
    healthBar_->ChangeBarColor(unit.Mine()   ? Configuration().PlayerColor
                               : playersTeam ? Configuration().MyTeamColor
                                             : Configuration().OtherTeamColor);
    energyBar_->ChangeBarColor(Configuration().EnergyColor);
    return Show(false);
}

CombiHealthBar& CombiHealthBar::Show(bool show) {
    shouldBeShown_ = show;
    canvasGroup_->SetAlpha(show && shownForDevelopers_ ? 1 : 0);
    return *this;
}

void CombiHealthBar::OnLateFrame() {
    const auto unit = unit_.lock();
    if (!unit) return;
    Show(shouldBeShown_);
    if (shouldBeShown_) Object()->SetPlacement(unit->ShownPosition() + offset_, rotation_);
}

}  // namespace Vornholt::UI
