/*
 * Sells the next level of a tank's skill and shows what each level brings. The pop-up reads tank,
 * calculator and offers anew at each call, so its table, cost and price follow the lobby's latest
 * data. The command passes a balance check and then uses one shared request object, which stays
 * pending until the lobby answers. The answer raises an event that refreshes the pop-up, while the
 * new level is read from the tank data. Levels count from 0 in the code and from 1 in the table.
 */
#include "ui/lobby/garage/skill_upgrade.h"

#include "client/context/attribution_tracking_events.h"
#include "client/context/audio_controller.h"
#include "client/context/client_context.h"
#include "engine/core/log.h"
#include "game/core/skill/skill_specification.h"
#include "net/common/ability_points.h"
#include "protocol/lobby/tanks.h"
#include "ui/lobby/matchmaking/tank_info_screen.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/purchase.h"

namespace Vornholt::UI {

using Common::AbilityIndex;
using Common::AbilityLevelIndex;

namespace {

const Logger skillUpgradeLog = Logger::Get("BuySkillUpgradeCommand");

/// The request carries no price, so there is one at a time. It outlives the pop-up: one that is opened again before the
/// answer has come still shows the old price.
class SkillUpgradeRequest {
public:
    // A function-local static is built at the first call and lives until the program ends, so
    // closing the pop-up does not lose the pending state.
    static SkillUpgradeRequest& Current() {
        static SkillUpgradeRequest request;
        return request;
    }

    // Pending belongs to the lobby object that was asked: once another one takes its place, the
    // two differ and a lost answer blocks nothing. The first test matters without a lobby, since
    // an expired or empty asked_ locks to null and would equal a null lobby.
    bool IsPending() const { return Context().Lobby() && asked_.lock() == Context().Lobby(); }
    /// The next one can be sent.
    Engine::Event<> Answered;
    void Send(const std::string& tankId, AbilityIndex skill) {
        asked_ = Context().Lobby();
        // The handler is in place before the request goes out, so an answer cannot come ahead of
        // it.
        answered_ =
            Data().RequestTankSkillLevelUpResponse.Subscribe([this](const auto& answer) { OnAnswer(answer->Result); });
        ToLobby::RequestTankSkillLevelUp request;
        request.TankId = tankId;
        request.Skill = skill;
        request.LevelUpConfirmed = true;
        Lobby().Send(request);
    }

private:
    void OnAnswer(FromLobby::RequestTankSkillLevelUpResponse::ResultCode result) {
        using enum FromLobby::RequestTankSkillLevelUpResponse::ResultCode;
        if (!IsPending()) return;
        // Cleared before Answered is raised, because the listeners ask IsPending again and must
        // find it false.
        asked_.reset();
        if (result == Success) {
            if (auto* audio = Game::Client::AudioController::Current()) audio->PlayLevelUpSound();
        } else {
            ShowError(Strings::FailureHeader, result == InsufficientBattlePoints
                                                  ? Strings::FailureInsufficientBattlePoints
                                                  : Strings::InternalErrorText);
        }
        Answered.Raise();
    }

    std::weak_ptr<ILobby> asked_;
    Engine::Subscription answered_;
};

}  // namespace

int32_t AvailableAbilityPoints(std::string_view tankId) {
    const auto* calculator = Context().AbilityPointsCalculator();
    const auto* tank = Data().FindUserTankData(tankId);
    if (!calculator || !tank) return 0;
    // A negative result is cut to 0, so -2 reads as no points left and not as a debt.
    return std::max(0, calculator->CalculateAvailableAbilityPoints(
                           tank->TankLevel, Common::VHServiceExtensions::ToIntArray(tank->AbilityLevels)));
}

std::optional<int32_t> PriceOfSkillLevel(AbilityIndex skill, AbilityLevelIndex level) {
    const auto data = Data().SkillLevelOfferData();
    if (!data) {
        skillUpgradeLog.Error("SkillLevelOffers not found!");
        return {};
    }
    // The level is the one to be reached: a skill at level 1 is upgraded by the offer whose
    // AbilityLevel is 2. The first match wins.
    for (const auto& offer : data->Offers)
        if (offer.Skill == skill && offer.AbilityLevel == level) return offer.PriceBattlePoints;
    skillUpgradeLog.Error(
        Engine::Format("SkillLevelOffer for AbilityIndex {0} and Level {1} not found!", skill, level));
    return {};
}

/// One figure of a skill at one of its levels.
struct AttributeValueViewModel final : GenericViewModel {
    AttributeValueViewModel(std::string value, bool isCurrent, bool isNext)
        : Value(std::move(value)), IsCurrent(isCurrent), IsNext(isNext) {}

    std::string Value;
    /// It is what the skill has now, or what is for sale.
    bool IsCurrent, IsNext;

    static void Fields(auto&& f) {
        f(Extends<AttributeValueViewModel, GenericViewModel>);
        f(Member<&AttributeValueViewModel::Value>);
        f(Member<&AttributeValueViewModel::IsCurrent>);
        f(Member<&AttributeValueViewModel::IsNext>);
    }
};

struct AttributeTableItemViewModel final : GenericViewModel {
    std::string AttributeName;
    /// By level.
    std::vector<std::shared_ptr<AttributeValueViewModel>> Values;

    static void Fields(auto&& f) {
        f(Extends<AttributeTableItemViewModel, GenericViewModel>);
        f(Member<&AttributeTableItemViewModel::AttributeName>);
        f(Member<&AttributeTableItemViewModel::Values>);
    }
};

/// What a skill of the player's tank does at each level, and the next level for sale.
class SkillUpgradeViewModel final : public PopUp<PopUpId::SkillUpgrade> {
public:
    SkillUpgradeViewModel(std::string tankId, AbilityIndex skill) : tankId_(std::move(tankId)), skill_(skill) {}

    /// The skill at the level that the lobby told last.
    std::shared_ptr<TankSkillViewModel> Skill() const;
    /// Its first row counts the levels. Figures that the skill never has are left out.
    std::vector<std::shared_ptr<AttributeTableItemViewModel>> AttributeTable() const;

    bool IsMaxLevel() const { return Level() == TankSkillViewModel::HighestLevel; }
    /// The ability points that the tank has left, and those that the next level needs.
    std::string AbilityCostText() const {
        return IsMaxLevel() ? "" : Engine::Format("{0}/{1}", AvailableAbilityPoints(tankId_), NeededAbilityPoints());
    }
    // Also true at the highest level, where 0 points are needed; there the missing price keeps
    // CanUpgrade false.
    bool HasAbilityPoints() const { return AvailableAbilityPoints(tankId_) >= NeededAbilityPoints(); }
    // The 0 stands both for the highest level and for a level that is not on offer, so CanUpgrade
    // tests UpgradePrice instead.
    int32_t UpgradePriceBattlePoints() const { return UpgradePrice().value_or(0); }
    Command UpgradeCommand() {
        return MakeCommand([this] { Upgrade(); }, [this] { return CanUpgrade(); });
    }

    static void Fields(auto&& f) {
        using Self = SkillUpgradeViewModel;
        f(Extends<Self, IPopUpViewModel>);
        f(Member<&Self::Skill>);
        f(Member<&Self::AttributeTable>);
        f(Member<&Self::IsMaxLevel>);
        f(Member<&Self::AbilityCostText>);
        f(Member<&Self::HasAbilityPoints>);
        f(Member<&Self::UpgradePriceBattlePoints>);
        f(Member<&Self::UpgradeCommand>);
    }

private:
    void OnActivate() override {
        // Answered is needed beside the data: a refused request brings no new level, yet the
        // command has to become available again.
        RefreshOn(Data().UserTanks, Data().UserAcquisitionClientData, SkillUpgradeRequest::Current().Answered);
    }

    int32_t Level() const { return Skill()->Level; }
    int32_t NeededAbilityPoints() const;
    std::optional<int32_t> UpgradePrice() const {
        // The highest level is caught first, since a search for the level after it would log an
        // error.
        return IsMaxLevel() ? std::nullopt : PriceOfSkillLevel(skill_, AbilityLevelIndex(Level() + 1));
    }
    bool CanUpgrade() const {
        return !SkillUpgradeRequest::Current().IsPending() && HasAbilityPoints() && UpgradePrice();
    }
    void Upgrade();

    const std::string tankId_;
    const AbilityIndex skill_;
};

static_assert(PopUpEntry<SkillUpgradeViewModel, std::string, AbilityIndex>);
static_assert(Engine::Registered<AttributeTableItemViewModel, AttributeValueViewModel>);

std::shared_ptr<TankSkillViewModel> SkillUpgradeViewModel::Skill() const {
    const auto* tank = Data().FindUserTankData(tankId_);
    return TankSkillViewModel::Make(tankId_, size_t(skill_),
                                    tank ? tank->AbilityLevels : std::vector<AbilityLevelIndex>());
}

std::vector<std::shared_ptr<AttributeTableItemViewModel>> SkillUpgradeViewModel::AttributeTable() const {
    std::vector<std::shared_ptr<AttributeTableItemViewModel>> table;
    const auto skill = Skill();
    // Builds one row with a cell for each level from 0 to HighestLevel. If the first three values
    // are empty, 10 and 20 and the skill is at level 1, the cells read ―, 10 and 20, with 10
    // marked as current and 20 as next.
    const auto add = [&](const std::string& name, const std::function<std::string(int32_t)>& valueAt) {
        const auto row = std::make_shared<AttributeTableItemViewModel>();
        row->AttributeName = name;
        bool hasValue = false;
        for (int32_t level = 0; level <= TankSkillViewModel::HighestLevel; ++level) {
            const std::string value = valueAt(level);
            hasValue |= !value.empty();
            row->Values.push_back(std::make_shared<AttributeValueViewModel>(
                value.empty() ? "―" : value, level == skill->Level, level == skill->Level + 1));
        }
        // Tested after the loop, because a figure may begin at a later level; one filled cell
        // keeps the whole row.
        if (hasValue) table.push_back(row);
    };
    // Level 0 gets the heading 1. These texts are never empty, so this row stays.
    add(Engine::ToUpperLocal(Strings::SkillValueLevel()), [](int32_t level) { return std::to_string(level + 1); });
    for (const TankSkillViewModel::Figure& figure : skill->Figures()) add(figure.Name, figure.ValueAt);
    return table;
}

int32_t SkillUpgradeViewModel::NeededAbilityPoints() const {
    const auto* calculator = Context().AbilityPointsCalculator();
    if (!calculator || IsMaxLevel()) return 0;
    // Costs are listed by skill, then asked for by the level to be reached.
    return Engine::At(calculator->SkillLevelUpCost, size_t(skill_)).GetCostForLevel(Level() + 1);
}

void SkillUpgradeViewModel::Upgrade() {
    const int32_t price = UpgradePriceBattlePoints();
    // The details screen shows this pop-up again when the player comes back from the shop.
    const Command shop = OpenBattlePointsPurchaseScreenCommand();
    // Too few Battle Points lead to the shop and end the call here, with nothing sent. If the shop
    // cannot be opened, CheckBalance decides.
    if (!CanAfford(price, Common::ShopCurrency::BattlePoints) && shop->CanExecute()) return shop->Execute();
    if (!CheckBalance(price)) return;
    if (Data().GetPlayerProfileLevel() <= 9)
        LogAttributionTrackingEvent(Game::Client::AttributionTrackingEvents::FirstTankSkillUpgrade);
    SkillUpgradeRequest::Current().Send(tankId_, skill_);
    // Comes after Send, so that the view asks CanUpgrade again while the request is pending and
    // the command is off.
    NotifyViewModelChanged();
}

}  // namespace Vornholt::UI
