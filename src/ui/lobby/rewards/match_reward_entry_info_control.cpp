/*
 * Shows the title, description and icon of the selected badge in a panel. The control passes each
 * new entry to its skin, which fills the widgets or empties them when there is no badge. The close
 * button is optional and is tied to the Close command only if the skin has one.
 */
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "nls/nls_text.h"
#include "ui/framework/display_controls.h"
#include "ui/lobby/rewards/badge_view_model.h"

namespace Vornholt::UI {

struct MatchRewardEntryInfoSkin final : ViewControlSkin {
    Ref<NLS::NLSText> Name;
    Ref<Engine::Text> Description;
    Ref<Engine::Image> Icon;
    /// In place or a template; may be none.
    Ref<ButtonSkin> CloseButton;
    // Where the close button is created; has to be set whenever CloseButton is.
    Ref<SceneObject> CloseButtonTransform;

    /// Without a badge all is empty.
    void Show(const BadgeViewModel* badge) const {
        Adapters::Sprite(Icon)(badge ? badge->RewardIcon() : Ref<Engine::Sprite>());
        Name->OverrideText(badge ? badge->RewardTitle() : "");
        Description->SetContent(badge ? badge->RewardDescription() : "");
    }

    static void Fields(auto&& f) {
        using Self = MatchRewardEntryInfoSkin;
        f(Member<&Self::Name>);
        f(Member<&Self::Description>);
        f(Member<&Self::Icon>);
        f(Member<&Self::CloseButton>);
        f(Member<&Self::CloseButtonTransform>);
    }
};

/// The panel of the reward screen that tells what a badge was given for.
struct MatchRewardEntryInfoControl final : SkinnedControl<MatchRewardEntryInfoSkin> {
    Bound<BindingSource> RewardEntry;
    Bound<Command> Close;

    void CreateBindings() override {
        const Ref<MatchRewardEntryInfoSkin> skin = SkinInstance();
        // An entry that is empty or no badge arrives as null, which clears the panel. That is how
        // it empties when the screen drops its selection.
        Bind(RewardEntry, [skin](const BindingSource& entry) { skin->Show(entry.As<BadgeViewModel>()); });
        // The entry is bound before this, so a skin without a close button still shows badges.
        if (!skin->CloseButton) return;
        BindCommand(Close,
                    *static_cast<ButtonSkin&>(skin->CloseButton->CreateSkin(*skin->CloseButtonTransform)).Button);
    }

    static void Fields(auto&& f) {
        f(Extends<MatchRewardEntryInfoControl, SkinnedControl>);
        f(Member<&MatchRewardEntryInfoControl::RewardEntry>);
        f(Member<&MatchRewardEntryInfoControl::Close>);
    }
};

namespace {
static_assert(Engine::Registered<MatchRewardEntryInfoSkin, MatchRewardEntryInfoControl>);
}

}  // namespace Vornholt::UI
