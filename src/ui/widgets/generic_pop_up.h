#pragma once

#include <deque>
#include <functional>
#include <string>

#include "engine/core/enum.h"
#include "engine/core/event.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"
#include "ui/framework/abstract_pop_up.h"

namespace Engine {
class Button;
class Image;
class Rectangle;
class ScrollView;
class Shadow;
}  // namespace Engine

namespace Vornholt::NLS {
class NLSText;
}

namespace Vornholt::UI {

ENUM(PositiveButton, int32_t, None, OK, Yes, Next, TryAgain, Continue);
ENUM(NegativeButton, int32_t, None, Cancel, No);

/// The message box of a match, on the object "GenericPopUp". The HUD's stack of pop-ups shows and hides it, so in the
/// lobby it stays hidden.
class GenericPopUp final : public AbstractPopUp {
public:
    /// Gets true for the positive button. The pop-up stays open until the callback calls `Close`.
    using Callback = std::function<void(bool positive)>;

    Ref<NLS::NLSText> Heading, Content, NegativeButtonText, PositiveButtonText;
    Ref<Engine::Button> NegativeButtonObject, PositiveButtonObject;
    Ref<SceneObject> SpinningAnimation;  // shown while there is no button
    Ref<SceneObject> Background;         // active while the pop-up is open
    Ref<Engine::Image> BackgroundImage;
    Ref<Engine::Shadow> ContentShadow;
    Ref<Engine::Rectangle> Text, PopUp;  // the frame grows with the text
    Ref<Engine::ScrollView> ScrollRect;

    static GenericPopUp* Find();
    static GenericPopUp& Current();

    /// The texts are shown as they stand. While the pop-up is open, further requests wait for their turn.
    void OpenText(std::string heading, std::string content, PositiveButton positiveButton,
                  NegativeButton negativeButton, Callback callback, bool wide = false, float backgroundOpaqueness = 1);
    void ShowModalSuccess(std::string message);
    void ShowModalFailure(std::string message);
    void ShowModalYesNo(std::string heading, std::string message, std::function<void()> successAction);
    void Close();
    void DropWaitingRequests() { waiting_.clear(); }

    void Show() override;
    void Hide() override;
    bool NeedsAnswer() const override { return true; }
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&GenericPopUp::Heading>);
        f(Member<&GenericPopUp::Content>);
        f(Member<&GenericPopUp::NegativeButtonText>);
        f(Member<&GenericPopUp::PositiveButtonText>);
        f(Member<&GenericPopUp::NegativeButtonObject>);
        f(Member<&GenericPopUp::PositiveButtonObject>);
        f(Member<&GenericPopUp::SpinningAnimation>);
        f(Member<&GenericPopUp::Background>);
        f(Member<&GenericPopUp::BackgroundImage>);
        f(Member<&GenericPopUp::ContentShadow>);
        f(Member<&GenericPopUp::Text>);
        f(Member<&GenericPopUp::PopUp>);
        f(Member<&GenericPopUp::ScrollRect>);
    }

private:
    struct Request {
        std::string Heading, Content;
        PositiveButton Positive;
        NegativeButton Negative;
        Callback Answer;
        bool Wide;
        float BackgroundOpaqueness;
    };

    void Open(const Request& request);
    Engine::Routine ScrollToTop();

    std::deque<Request> waiting_;
    Engine::Subscription positiveClick_, negativeClick_;
    bool wide_ = false;
};

/// A pop-up that only shows and hides its background.
class SimplePopUp : public AbstractPopUp {
public:
    Ref<SceneObject> Background;

    void Show() override;
    void Hide() override;

    static void Fields(auto&& f) { f(Member<&SimplePopUp::Background>); }
};

}  // namespace Vornholt::UI
