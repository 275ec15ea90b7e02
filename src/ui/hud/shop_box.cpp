// The corner of the HUD from which the player shops without stopping: his credits, the button that opens the shop, and
// the next two recommended levels.
#include <limits>

#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/math/scalar.h"
#include "engine/render/camera.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "nls/nls_adapter.h"
#include "nls/nls_string_resource.h"
#include "nls/static_string_resource.h"
#include "ui/framework/old_button_control.h"
#include "ui/hud/control_init.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/shop.h"
#include "ui/hud/shop_items.h"

namespace Vornholt::UI {

using Engine::Time;

/// One recommended level. It slides into view while the player can pay for it, and a tap buys it.
class QuickBuyBox final : public Component {
public:
    Ref<Engine::Rectangle> Box;
    Ref<Engine::Button> Button;
    Ref<Engine::Image> Icon;
    Ref<Engine::Image> AnimationIcon;          // flies to the tank after a purchase
    Ref<Engine::Text> ItemName, Label, Price;  // the item, what its next level gives, and what that costs
    Ref<Engine::Slider> LevelSlider;
    Ref<SceneObject> AbilityMark;
    std::vector<Ref<Engine::Image>> LevelIndicators;
    Color IndicatorColorOwned, IndicatorColorNextBuyable, IndicatorColorEmpty;
    Vector2 HiddenPosition;
    float BoxAnimationSpeed = 10;  // the share of the remaining distance per second
    float AnimationDurationSec = 0.3f;
    Vector3 AnimationTargetSize{0.5f, 0.5f, 0.5f};

    void Show(std::optional<Recommendation> offer) {
        offer_ = offer;
        Box->Object()->SetActive(offer.has_value());
        if (!offer) return;
        offer_->ItemSpec = &Customized(*offer->ItemSpec, RequirePlayerTank());
        ShowItem(offer_->ItemSpec, *Icon, *LevelSlider);
        ItemName->SetContent(NLS::Localize(offer_->ItemSpec->BaseName));
        Price->SetContent(Engine::FormatLocal("{0}", Level().Price));
        Label->SetContent(Level().ComponentSpecification ? DescriptionOf(Level())
                                                         : StaticStringResource::ActivateItemButton());
        AbilityMark->SetActive(offer->NextLevel == abilityLevel);
        for (int32_t i = 0; i < std::ssize(LevelIndicators); ++i) {
            Engine::At(LevelIndicators, i)
                ->SetColor(i < offer->NextLevel    ? IndicatorColorOwned
                           : i == offer->NextLevel ? IndicatorColorNextBuyable
                                                   : IndicatorColorEmpty);
        }
    }

    void Buy() {
        if (!offer_) return;
        ClientTank& tank = RequirePlayerTank();
        tank.BuyItem(offer_->ItemSpec->Id, offer_->NextLevel);
        if (tank.IsDead() || !Icon->Enabled()) return;
        AnimationIcon->SetSprite(Icon->Sprite());
        AnimationIcon->Object()->SetActive(true);
        flightStart_ = Time::GameTime();
    }

    void OnLateFrame() override {
        if (offer_) Slide();
        if (AnimationIcon->Object()->ActiveSelf()) Fly();
    }

    static void Fields(auto&& f) {
        f(Member<&QuickBuyBox::Box>);
        f(Member<&QuickBuyBox::Button>);
        f(Member<&QuickBuyBox::Icon>);
        f(Member<&QuickBuyBox::AnimationIcon>);
        f(Member<&QuickBuyBox::ItemName>);
        f(Member<&QuickBuyBox::Label>);
        f(Member<&QuickBuyBox::Price>);
        f(Member<&QuickBuyBox::LevelSlider>);
        f(Member<&QuickBuyBox::AbilityMark>);
        f(Member<&QuickBuyBox::LevelIndicators>);
        f(Member<&QuickBuyBox::IndicatorColorOwned>);
        f(Member<&QuickBuyBox::IndicatorColorNextBuyable>);
        f(Member<&QuickBuyBox::IndicatorColorEmpty>);
        f(Member<&QuickBuyBox::HiddenPosition>);
        f(Member<&QuickBuyBox::BoxAnimationSpeed>);
        f(Member<&QuickBuyBox::AnimationDurationSec>);
        f(Member<&QuickBuyBox::AnimationTargetSize>);
    }

private:
    static constexpr int32_t abilityLevel = 3;

    const Game::Core::ItemLevelConfigurationSpecification& Level() const {
        return Engine::At(offer_->ItemSpec->Levels, offer_->NextLevel);
    }

    void Slide() const {
        const bool isAffordable = Level().Price <= RequirePlayerTank().Credits();
        const Vector2 target = isAffordable ? Vector2() : HiddenPosition;
        Button->SetInteractable(isAffordable);
        if ((Box->AnchoredPosition() - target).Magnitude() <= 0.01f) return;
        Box->SetAnchoredPosition(Lerp(Box->AnchoredPosition(), target, BoxAnimationSpeed * Time::FrameTime()));
    }

    void Fly() const {
        const float progress = (Time::GameTime() - flightStart_) / AnimationDurationSec;
        const Vector3 tank = Engine::Require(Engine::Camera::Main()).WorldToScreen(RequirePlayerTank().ShownPosition());
        SceneObject& icon = *AnimationIcon->Object();
        icon.SetPosition(Lerp(Icon->Object()->Position(), Vector3{tank.X, tank.Y, 0}, progress));
        icon.SetLocalScale(Lerp(Vector3::One, AnimationTargetSize, progress));
        icon.SetActive(progress < 1);
    }

    std::optional<Recommendation> offer_;
    double flightStart_ = 0;
};

class ShopBox final : public Game::Client::ClientBehaviour {
public:
    Ref<Engine::Text> CreditText;
    Ref<QuickBuyBox> Item1, Item2;

    void OpenShop() { Shop::Current().ShowShopRequest(); }

    void OnPlayerTankCreated() override {
        ClientTank& tank = RequirePlayerTank();
        tank.OnInventoryChanged.Add(this, &ShopBox::UpdateShopBox);
        tank.OnConfigurationChanged.Add(this, &ShopBox::UpdateShopBox);
        NLS::NLSAdapter::LocalizationManager().PrimaryLanguageChanged.Add(this, &ShopBox::OnLanguageChanged);
        UpdateShopBox(tank);
    }

    void OnFrame() override {
        if (const auto tank = PlayerTank()) CreditText->SetContent(std::to_string(Engine::ToInt(tank->Credits())));
    }

    static void Fields(auto&& f) {
        f(Member<&ShopBox::CreditText>);
        f(Member<&ShopBox::Item1>);
        f(Member<&ShopBox::Item2>);
    }

private:
    void OnLanguageChanged() {
        if (ClientTank* tank = FindPlayerTank()) UpdateShopBox(*tank);
    }

    void UpdateShopBox(ClientTank& tank) {
        constexpr float anyPrice = std::numeric_limits<float>::max();
        Item1->Show(NextRecommendation(tank, anyPrice, false));
        Item2->Show(NextRecommendation(tank, anyPrice, true));
    }
};

struct ShopBoxButtonCommand final : ICommand {
    bool CanExecute() override { return true; }
    void Execute() override { Shop::Current().ShowShopRequest(); }
};

class ShopBoxButtonInit final : public Component {
public:
    Ref<ButtonPlaceholder> ButtonPlaceHolder;

    void OnStart() override {
        const auto& button = ControlIn<OldButtonControl>(
            *ButtonPlaceHolder, "ShopBoxButtonPlaceholder must contain a ButtonControl component.");
        button.ViewModel()->ClickCommand = std::make_shared<ShopBoxButtonCommand>();
        button.ViewModel()->NotifyViewModelChanged();
    }

    static void Fields(auto&& f) { f(Member<&ShopBoxButtonInit::ButtonPlaceHolder>); }
};

namespace {

static_assert(Engine::Registered<ShopBox, QuickBuyBox, ShopBoxButtonInit>);
const Engine::AnimationOperation shopBoxOperations[] = {{"OpenShop", &ShopBox::OpenShop}, {"Buy", &QuickBuyBox::Buy}};

}  // namespace

}  // namespace Vornholt::UI
