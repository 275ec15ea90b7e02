#include "ui/hud/combi_health_bar.h"

#include <algorithm>

#include "client/context/cached_prefs.h"
#include "engine/core/field_table.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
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
        ShowIcon(*TankLevel, ClientContext::Current().GetTankLevelIcon(level));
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

CombiHealthBar& CombiHealthBar::Init(IClientDestructibleObject& unit, const std::string& playerName, bool playersTeam) {
    unit_ = Game::Client::Shared(unit);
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
    canvasGroup_->SetAlpha(show && shownForDevelopers_ ? shown_.Alpha : 0);
    return *this;
}

void CombiHealthBar::OnLateFrame() {
    const auto unit = ShownUnit();
    if (!unit) return;
    Approach(shown_.Lift, wanted_.Lift, glideSpeed);
    Approach(shown_.Alpha, wanted_.Alpha, fadeSpeed);
    Approach(shown_.NameAlpha, wanted_.NameAlpha, fadeSpeed);
    Show(true);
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
