#pragma once

#include <memory>

#include "engine/core/event.h"
#include "ui/framework/abstract_pop_up.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::UI {

class ShopInterface;
class UnitFrame;

/// The pop-up in which the player buys items, on the object "Shop". It never opens by itself: the player asks the
/// server, which answers by putting the map's shop modifier on his tank.
class Shop final : public AbstractPopUp {
public:
    Ref<SceneObject> Background;
    Ref<ShopInterface> Interface;
    Ref<UnitFrame> RespawnFrame;  // tells a dead player how much time he has
    Ref<Engine::Text> CreditsText;

    static Shop& Current();

    void ShowShopRequest();
    bool IsOpen() const;

    void Show() override;
    void Hide() override;
    void OnStart() override;
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&Shop::Background>);
        f(Member<&Shop::Interface>);
        f(Member<&Shop::RespawnFrame>);
        f(Member<&Shop::CreditsText>);
    }

private:
    void OnLoginFinished();
    void Open();

    std::weak_ptr<ClientTank> boundTank_;
    Engine::Subscription loginFinished_, modifierAdded_, modifierRemoved_;
};

}  // namespace Vornholt::UI
