// Two components for the object of a scroll view. Only layouts name them.

#include <stdexcept>

#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/time.h"
#include "engine/math/scalar.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "game/core/engine_names.h"

namespace Vornholt::UI {

using Engine::ScrollView;

namespace {

/// Shows an overlay at each edge behind which there is more. Content that fits does not scroll, and its text is
/// centred.
struct FadeOutListItems final : Component {
    Ref<Engine::CanvasGroup> FadeoutTop, FadeoutBottom;
    Ref<Engine::Text> ContentText;  // optional

    void OnFrame() override {
        auto* view = Object()->GetComponent<ScrollView>();
        if (!view || !view->Viewport()) {
            throw std::logic_error(Describe(*this) + " needs a scroll view with its viewport assigned");
        }
        const bool scrolls = Engine::Require(view->Content()).Size().Y > view->Viewport()->Size().Y;
        const float position = view->NormalizedPosition().Y;
        const auto alphaAt = [scrolls](float distance) { return scrolls ? std::clamp(distance * 5, 0.f, 1.f) : 0; };
        FadeoutTop->SetAlpha(alphaAt(1 - position));
        FadeoutBottom->SetAlpha(alphaAt(position));
        view->Vertical = scrolls;
        using enum Engine::Alignment;
        if (ContentText) ContentText->SetAlignment(scrolls ? UpperCenter : MiddleCenter);
    }

    static void Fields(auto&& f) {
        f(Member<&FadeOutListItems::FadeoutTop>);
        f(Member<&FadeOutListItems::FadeoutBottom>);
        f(Member<&FadeOutListItems::ContentText>);
    }
};

/// Scrollbars are seen while the player scrolls, and a moment longer.
class FadeOutScrollbars final : public Component {
public:
    float StayVisibleFor = 1;  // seconds
    float FadeOutSpeed = 11;   // per second

    void OnWake() override {
        auto& view = Engine::Require(Object()->GetComponent<ScrollView>());
        for (const Engine::Scrollbar* bar : {view.HorizontalScrollbar(), view.VerticalScrollbar()}) {
            if (!bar) continue;
            // A handle is inactive while the content fits, as it does before the first rows come.
            for (auto* image : bar->Object()->GetComponentsInChildren<Engine::Image>(Engine::Include::Inactive)) {
                images_.emplace_back(image, image->Color().A);
            }
        }
        Show(0);
        view.Moved.Add(this, &FadeOutScrollbars::OnMoved);
    }
    void OnFrame() override {
        if (visibleFor_ > 0) {
            visibleFor_ -= Engine::Time::FrameTime();
        } else if (alpha_ > 0) {
            const float faded = Engine::Lerp(alpha_, 0, FadeOutSpeed * Engine::Time::FrameTime());
            Show(faded < 1 / 255.f ? 0 : faded);
        }
    }

    static void Fields(auto&& f) {
        f(Member<&FadeOutScrollbars::StayVisibleFor>);
        f(Member<&FadeOutScrollbars::FadeOutSpeed>);
    }

private:
    void OnMoved(float, float) {
        visibleFor_ = StayVisibleFor;
        Show(1);
    }
    void Show(float alpha) {
        alpha_ = alpha;
        for (const auto& [image, fullAlpha] : images_) {
            Color color = image->Color();
            color.A = alpha * fullAlpha;
            image->SetColor(color);
        }
    }

    std::vector<std::pair<Ref<Engine::Image>, float>> images_;  // with their alpha in the layout
    float visibleFor_ = 0, alpha_ = 0;
};

static_assert(Engine::Registered<FadeOutListItems, FadeOutScrollbars>);

}  // namespace

}  // namespace Vornholt::UI
