#include "client/context/client_context.h"
#include "net/common/ability_points.h"
#include "net/common/global_statics.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/tanks.h"
#include "ui/lobby/garage/garage_tank_screen.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

/// What the tank is, in a few sentences.
struct StoryPopupViewModel final : PopUp<PopUpId::Story> {
    explicit StoryPopupViewModel(std::string story) : StoryContent(std::move(story)) {}

    std::string StoryContent;

    static void Fields(auto&& f) {
        f(Extends<StoryPopupViewModel, IPopUpViewModel>);
        f(Member<&StoryPopupViewModel::StoryContent>);
    }
};

/// Something that a tank gets at one of its levels.
struct TankProgressionStepViewModel final : GenericViewModel {
    TankProgressionStepViewModel(int32_t tankLevel, int32_t unlockLevel, const Ref<Sprite>& pending,
                                 const Ref<Sprite>& reached)
        : IsReached(tankLevel >= unlockLevel),
          Icon(IsReached ? reached : pending),
          Level(unlockLevel + 1),
          RelativeOffsetX(ShareOf(unlockLevel, Common::GlobalStatics::MaxTankLevel)) {}

    bool IsReached;
    Ref<Sprite> Icon;
    /// Counted from 1, as players see it.
    int32_t Level;
    /// 0 to 1 along the bar.
    float RelativeOffsetX;

    static void Fields(auto&& f) {
        using Self = TankProgressionStepViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::IsReached>);
        f(Member<&Self::Icon>);
        f(Member<&Self::Level>);
        f(Member<&Self::RelativeOffsetX>);
    }
};

/// What a tank unlocks on the way to its highest level.
class TankProgressionPopUpViewModel final : public PopUp<PopUpId::TankProgression> {
public:
    using Steps = std::vector<std::shared_ptr<TankProgressionStepViewModel>>;

    explicit TankProgressionPopUpViewModel(std::string tankId) : tankId_(std::move(tankId)) {}

    int32_t TankLevel() const {
        const auto* tank = Data().FindUserTankData(tankId_);
        return tank ? tank->TankLevel : 0;
    }
    /// Counted from 1, as players see it.
    int32_t DisplayedTankLevel() const { return Common::GlobalStatics::DisplayedTankLevel(TankLevel()); }
    float LevelShare() const { return ShareOf(TankLevel(), Common::GlobalStatics::MaxTankLevel); }

    /// One for each tier of components, without the first, which needs no level.
    Steps TechSteps() const {
        const auto& required = Engine::Require(Data().GlobalServerData).ComponentTankLevelRequirements;
        return required.empty() ? Steps() : MakeSteps({required.begin() + 1, required.end()}, 2);
    }
    /// One for each module that a drone can carry.
    Steps DroneSteps() const {
        return MakeSteps(Engine::Require(Context().AbilityPointsCalculator()).DroneLevelThresholds, 0);
    }
    /// The design that comes with the last level; none when the tank has no such design.
    Ref<Sprite> TankIcon() const {
        Ref<Sprite> icon;
        for (const auto& design : DesignsOf(tankId_))
            if (IsRewardDesign(*design)) icon = design->Icon;
        return icon;
    }

    static void Fields(auto&& f) {
        using Self = TankProgressionPopUpViewModel;
        f(Extends<Self, IPopUpViewModel>);
        f(Member<&Self::DisplayedTankLevel>);
        f(Member<&Self::LevelShare>);
        f(Member<&Self::TechSteps>);
        f(Member<&Self::DroneSteps>);
        f(Member<&Self::TankIcon>);
    }

private:
    /// icons: the place of the pending one in the interface resources; the one for what is reached follows.
    Steps MakeSteps(const std::vector<int32_t>& levels, size_t icons) const {
        const auto& sprites = MetaGameInterfaceResources::Instance()->tankProgressionIcons;
        Steps steps;
        for (const int32_t level : levels)
            steps.push_back(std::make_shared<TankProgressionStepViewModel>(
                TankLevel(), level, Engine::At(sprites, icons), Engine::At(sprites, icons + 1)));
        return steps;
    }

    const std::string tankId_;
};

static_assert(PopUpEntry<StoryPopupViewModel, std::string>);
static_assert(PopUpEntry<TankProgressionPopUpViewModel, std::string>);
static_assert(Engine::Registered<TankProgressionStepViewModel>);

}  // namespace Vornholt::UI
