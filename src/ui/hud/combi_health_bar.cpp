#include "ui/hud/combi_health_bar.h"

#include <algorithm>

#include "client/context/cached_prefs.h"
#include "client/context/levels.h"
#include "engine/core/field_table.h"
#include "engine/core/time.h"
#include "engine/math/scalar.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/pool/poolable_world_object.h"
#include "nls/english_names.h"
#include "nls/nls_adapter.h"
#include "ui/hud/hud_context.h"
#include "ui/widgets/show_icon.h"

namespace Vornholt::UI {

class SimplePlayerInformation final : public PlayerInformation {
public:
    Ref<Engine::Text> PlayerName;
    Ref<Engine::CanvasGroup> NameGroup;
    Ref<Engine::Image> TankLevel;

    void OnWake() override {
        NLS::NLSAdapter::LocalizationManager().PrimaryLanguageChanged.Add(this, &SimplePlayerInformation::ShowName);
    }

    PlayerInformation& ChangeDisplayedName(const std::string& name) override {
        name_ = name;
        ShowName();
        return *this;
    }

    void ShowName() {
        PlayerName->SetContent(NLS::LocalizePlayerName(name_));
        const Engine::Rect room = Engine::Rectangle::Of(*PlayerName->Object()).BoundsIn(*Object());
        const float width = std::min(PlayerName->PreferredWidth(), room.Width);
        nameRect_ = {room.X + (room.Width - width) / 2, room.Y, width, room.Height};
    }

    Engine::Rect NameRect() const override { return PlayerName->Enabled() ? nameRect_ : Engine::Rect(); }
    void SetNameAlpha(float alpha) override { NameGroup->SetAlpha(alpha); }

    PlayerInformation& ChangeTankLevel(int32_t level) override {
        ShowIcon(*TankLevel, GetTankLevelIcon(level));
        return *this;
    }

    void OnFrame() override { PlayerName->SetEnabled(CachedPrefs::Game::ShowUnitAccountNames()); }

    static void Fields(auto&& f) {
        f(Member<&SimplePlayerInformation::PlayerName>);
        f(Member<&SimplePlayerInformation::NameGroup>);
        f(Member<&SimplePlayerInformation::TankLevel>);
    }

private:
    std::string name_;
    Engine::Rect nameRect_;
};

namespace {

static_assert(Engine::Registered<CombiHealthBar, StatusBar, PlayerInformation, SimplePlayerInformation>);

constexpr float glideSpeed = 400, fadeSpeed = 6;  // canvas units and alpha per second

void Approach(float& value, float target, float speed) {
    const float step = speed * Engine::Time::FrameTime();
    value = std::clamp(target, value - step, value + step);
}

template <class Part>
void StandInIfMissing(Ref<Part>& part, SceneObject& object) {
    if (!part) part = object.AddComponent<Part>();
}

}  // namespace

void CombiHealthBar::Init(ClientDestructibleObject& unit, const std::string& playerName, bool playersTeam) {
    unit_ = Game::Client::Shared(unit);
    unitRemoved_ = unit.OnBeforeMapObjectRemoved.Subscribe([this] { ReturnToPool(); });
    canvasGroup_ = Object()->GetComponent<Engine::CanvasGroup>();
    for (Ref<StatusBar>* bar : {&healthBar_, &energyBar_, &tokenBar_}) StandInIfMissing(*bar, *Object());
    StandInIfMissing(playerInfo_, *Object());

    const SceneObject& authored = *unit.Specification().HealthBarObjectTemplate;
    offset_ = authored.LocalPosition();
    rotation_ = authored.LocalRotation();
    wanted_ = shown_ = {};
    Object()->SetParent(unit.UnitObject());
    plateRect_ = (plate_ ? *plate_ : Engine::Rectangle::Of(*Object())).BoundsIn(*Object());
    if (auto* canvas = Object()->GetComponent<Engine::Canvas>())
        canvas->SetSortingOrder(unit.Mine() ? 2 : unit.AsTank() ? 1 : 0);

    playerInfo_->ChangeDisplayedName(playerName);
    healthBar_->Reset();
    hull_ = {};
    level_ = -1;
    healthBar_->ChangeBarColor(unit.Mine()   ? Configuration().PlayerColor
                               : playersTeam ? Configuration().MyTeamColor
                                             : Configuration().OtherTeamColor);
    energyBar_->ChangeBarColor(Configuration().EnergyColor);
    canvasGroup_->SetAlpha(0);
}

void CombiHealthBar::ReturnToPool() {
    unit_.reset();
    Game::Core::WorldObjectDisconnector::Disconnect(Object());
}

std::shared_ptr<ClientDestructibleObject> CombiHealthBar::ShownUnit() const {
    const auto unit = unit_.lock();
    return unit && unit->ShowsHealthBar() ? unit : nullptr;
}

void CombiHealthBar::ShowStateOf(ClientDestructibleObject& unit) {
    // A bar that is told the same again begins its animation anew.
    const Points hull{Engine::ToInt(unit.HullPoints()), Engine::ToInt(unit.MaxHullPoints())};
    if (std::exchange(hull_, hull) != hull) healthBar_->AdjustMax(hull.Maximum).AdjustCurrent(hull.Current);

    if (const auto* fighter = dynamic_cast<const ClientUnit*>(&unit)) {
        const float tokens = fighter->Tokens(), maxTokens = fighter->MaxTokens();
        tokenBar_->Show(fighter->ShowTokenResource())
            .AdjustMax(Engine::ToInt(maxTokens))
            .AdjustCurrent(Engine::ToInt(tokens))
            .ChangeBarColor(fighter->TokenColor().Evaluate(maxTokens > 0 ? tokens / maxTokens : 0));
        energyBar_->Show(fighter->ShowResourceBar())
            .AdjustMax(Engine::ToInt(fighter->MaxEnergyPoints()))
            .AdjustCurrent(Engine::ToInt(fighter->EnergyPoints()));
    }
    const Game::Core::ITank* tank = unit.AsTank();
    if (tank && std::exchange(level_, tank->Level()) != tank->Level()) playerInfo_->ChangeTankLevel(level_);
}

void CombiHealthBar::OnLateFrame() {
    if (const auto unit = unit_.lock()) ShowStateOf(*unit);
    const auto unit = ShownUnit();
    if (!unit) return canvasGroup_->SetAlpha(0);
    Approach(shown_.Lift, wanted_.Lift, glideSpeed);
    Approach(shown_.Alpha, wanted_.Alpha, fadeSpeed);
    Approach(shown_.NameAlpha, wanted_.NameAlpha, fadeSpeed);
    canvasGroup_->SetAlpha(shownForDevelopers_ ? shown_.Alpha : 0);
    playerInfo_->SetNameAlpha(shown_.NameAlpha);
    Place(unit->ShownPosition() + offset_);
}

void CombiHealthBar::Place(const Vector3& position) {
    const Engine::Camera* camera = Engine::Camera::Main();
    if (!camera) return;
    const float depth = std::max(camera->WorldToViewport(position).Z, camera->NearPlane);
    const float metresPerUnit = 2 * depth * camera->Slopes().Y / ScreenHeight;
    const Vector3 up = camera->Object()->Rotation() * Vector3::Up;
    Object()->SetPlacement(position + up * (shown_.Lift * metresPerUnit), rotation_);
    Object()->SetLocalScale(Vector3::One * (metresPerUnit / Object()->Parent()->WorldScale().X));
}

}  // namespace Vornholt::UI
