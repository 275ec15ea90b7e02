/*
 * Implements a pop-up for profile level rewards and the look of its reward slots. Showing and
 * filling are separate steps: Show only makes the background visible, so FillPopUp has to be
 * called for the text to match the level.
 */
#include "ui/lobby/rewards/profile_reward_pop_up.h"

#include "client/context/levels.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "protocol/lobby/profile.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/widgets/scene_singleton.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<ProfileRewardPopUp, ProfileRewardListItem, RewardSlot>);
}

ProfileRewardPopUp& ProfileRewardPopUp::Current() {
    return RequireSceneSingleton(FindSceneSingleton<ProfileRewardPopUp>("ProfileRewardPopUp"),
                                 "No ProfileRewardPopUp found");
}

void ProfileRewardPopUp::Show() { Background->SetActive(true); }
void ProfileRewardPopUp::Hide() { Background->SetActive(false); }

void ProfileRewardPopUp::FillPopUp(const FromLobby::ProfileRewards& rewards) {
    CongratulationsText->SetContent(
        Strings::ProfileRewardScreenCongratulationsText(MakeProfileLevelDisplayValue(rewards.CurrentLevel)));
}

// Switches border, label and arrows together, so a slot never mixes the two looks. The collected
// mark is independent and keeps its state.
void RewardSlot::SetActive(bool active) {
    Border->SetColor(active ? ActiveColor : DisabledColor);
    Label->SetSprite(active ? ActiveLabel : DisabledLabel);
    for (const auto& arrow : Arrows) arrow->SetSprite(active ? ActiveArrow : DisabledArrow);
}

void RewardSlot::SetCollected(bool collected) { CollectedBox->SetActive(collected); }

}  // namespace Vornholt::UI
