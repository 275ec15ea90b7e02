#pragma once

#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "ui/framework/view.h"

namespace Engine {
class Image;
class InputField;
class Slider;
class Text;
class Toggle;
}  // namespace Engine

namespace Vornholt::NLS {
class NLSText;
}

namespace Vornholt::Game::Core {
class WorldObjectPoolManager;
}

// A skin names the widgets that a control binds, so that one control serves any look.
namespace Vornholt::UI {

/// Null outside the lobby's life.
Game::Core::WorldObjectPoolManager* UiPool();

/// Whether the skin stands on the component's object already, or on one directly below it.
bool IsAlreadyInstantiated(const Component& component, const SceneObject* parent);

class ViewControlSkin : public Component {
public:
    /// Returns this skin when it is in place already, else a copy below the parent.
    ViewControlSkin& CreateSkin(SceneObject& parent);
    /// Puts a copy that `CreateSkin` took from the pool back there, as good as new.
    void Return(ViewControlSkin& copy);

    static void Fields(auto&&) {}

protected:
    /// Skins that nearly every screen has many of come from the pool.
    virtual bool IsPooled() const { return false; }
    /// Removes the traces of the control that used this copy.
    virtual void ResetTo(const ViewControlSkin&) {}
};

struct ButtonSkin final : ViewControlSkin {
    Ref<Engine::Button> Button;
    Ref<NLS::NLSText> Label;
    Ref<Engine::Image> Icon;

    static void Fields(auto&& f) {
        f(Member<&ButtonSkin::Button>);
        f(Member<&ButtonSkin::Label>);
        f(Member<&ButtonSkin::Icon>);
    }

private:
    bool IsPooled() const override { return true; }
    void ResetTo(const ViewControlSkin& original) override;
};

struct BuyButtonSkin final : ViewControlSkin {
    Ref<Engine::Image> CurrencyIcon;
    Ref<Engine::Text> PriceValue;
    Ref<NLS::NLSText> Label;
    Ref<Engine::Button> Button;

    static void Fields(auto&& f) {
        f(Member<&BuyButtonSkin::CurrencyIcon>);
        f(Member<&BuyButtonSkin::PriceValue>);
        f(Member<&BuyButtonSkin::Label>);
        f(Member<&BuyButtonSkin::Button>);
    }
};

struct InfoBoxSkin final : ViewControlSkin {
    Ref<NLS::NLSText> Text;

    static void Fields(auto&& f) { f(Member<&InfoBoxSkin::Text>); }

private:
    bool IsPooled() const override { return true; }
    void ResetTo(const ViewControlSkin& original) override;
};

struct InputFieldSkin final : ViewControlSkin {
    Ref<Engine::InputField> InputField;
    Ref<Engine::Button> ClearButton;

    static void Fields(auto&& f) {
        f(Member<&InputFieldSkin::InputField>);
        f(Member<&InputFieldSkin::ClearButton>);
    }
};

struct ListSkin final : ViewControlSkin {
    Ref<SceneObject> Content;

    static void Fields(auto&& f) { f(Member<&ListSkin::Content>); }
};

struct NLSTextSkin final : ViewControlSkin {
    Ref<NLS::NLSText> Label;

    static void Fields(auto&& f) { f(Member<&NLSTextSkin::Label>); }
};

struct TextSkin final : ViewControlSkin {
    Ref<Engine::Text> Label;

    static void Fields(auto&& f) { f(Member<&TextSkin::Label>); }
};

struct NotificationSkin final : ViewControlSkin {
    Ref<Engine::Text> Label;

    static void Fields(auto&& f) { f(Member<&NotificationSkin::Label>); }
};

struct ProgressBarSkin final : ViewControlSkin {
    Ref<Engine::Slider> ProgressBar;
    Ref<Engine::Image> ProgressBarImage;
    Ref<NLS::NLSText> ProgressBarLabel;

    static void Fields(auto&& f) {
        f(Member<&ProgressBarSkin::ProgressBar>);
        f(Member<&ProgressBarSkin::ProgressBarImage>);
        f(Member<&ProgressBarSkin::ProgressBarLabel>);
    }
};

struct SliderSkin final : ViewControlSkin {
    Ref<Engine::Slider> Slider;

    static void Fields(auto&& f) { f(Member<&SliderSkin::Slider>); }
};

struct ToggleSkin final : ViewControlSkin {
    Ref<Engine::Toggle> Toggle;
    Ref<NLS::NLSText> Label;

    static void Fields(auto&& f) {
        f(Member<&ToggleSkin::Toggle>);
        f(Member<&ToggleSkin::Label>);
    }
};

struct CurrencyPanelSkin final : ViewControlSkin {
    Ref<Engine::Text> PremiumValueText, BattlePointsValueText, BraskPointsValueText;

    static void Fields(auto&& f) {
        f(Member<&CurrencyPanelSkin::PremiumValueText>);
        f(Member<&CurrencyPanelSkin::BattlePointsValueText>);
        f(Member<&CurrencyPanelSkin::BraskPointsValueText>);
    }
};

/// A control whose widgets a skin names. The skin is the one given as `Skin`, in place or a template, else the one on
/// the control's object. Without any, the widgets are those on the control's object.
template <class SkinType>
class SkinnedControl : public ViewControl {
public:
    Ref<SkinType> Skin;

    SkinType* SkinInstance() const { return skinInstance_.Get(); }

    void OnWake() override {
        skinInstance_ =
            Skin ? &static_cast<SkinType&>(Skin->CreateSkin(*Object())) : Object()->template GetComponent<SkinType>();
    }
    void DestroySignal() override {
        ViewControl::DestroySignal();
        if (Skin && skinInstance_ && skinInstance_ != Skin) Skin->Return(*std::exchange(skinInstance_, nullptr));
    }

    static void Fields(auto&& f) {
        f(Extends<SkinnedControl, ViewControl>);
        f(Member<&SkinnedControl::Skin>);
    }

protected:
    /// None when the skin lacks it.
    template <class T>
    Ref<T> Widget(Ref<T> SkinType::*widget) const {
        return skinInstance_ ? (*skinInstance_).*widget : Ref<T>(Object()->template GetComponent<T>());
    }

private:
    Ref<SkinType> skinInstance_;
};

}  // namespace Vornholt::UI
