/*
 * Sends messages from a skill graph to the clients, either to all players or to the owner of one
 * object. The broadcasts and the plain start of a script are instant records whose work is done in
 * Run. The two tasks that can wait for an answer create a task object instead: it sends its
 * message in OnStart, then listens to the tank's tutorial responses and completes on the first
 * one. Neither compares the response with what it sent, so any response from that tank ends the
 * wait.
 */
#include <cmath>

#include "engine/math/scalar.h"
#include "game/core/skill/skill_specification.h"
#include "game/server/objects/server_tank.h"
#include "game/server/skills/server_script.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/tutorial.h"

// Tasks that speak to players.
namespace Vornholt::Game::Server {

namespace {

using Engine::Registered;

// ---- To everybody ----

struct SkillSystemMessageTaskSpecification final : InstantTaskSpecification {
    ToClient::SystemMessage Message = ToClient::SystemMessage::None;

    // The message goes out as configured, whatever it is; None is not filtered out.
    void Run(SkillTask& task) const override {
        MatchOf(task).SendToAll(std::make_shared<ToClient::ShowSystemMessage>(Message));
    }

    static void Fields(auto&& f) {
        f(Extends<SkillSystemMessageTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillSystemMessageTaskSpecification::Message>);
    }
};
static_assert(Registered<SkillSystemMessageTaskSpecification>);

/// Announces a bounty on the players who own the objects; nothing when there are none.
struct SkillMostWantedGameMessageTaskSpecification final : InstantTaskSpecification {
    Variable<MapObjectList> mapObjects;
    Variable<float> amount;

    void Run(SkillTask& task) const override {
        const auto message = std::make_shared<ToClient::MostWantedMessage>();
        // The sign is dropped, so an amount of -250 is announced as a reward of 250. This lets a
        // graph pass the same variable whether it holds a gain or a loss.
        message->CreditsReward = Engine::ToInt(std::abs(task.GetVariableValue(amount, 0)));
        // The fallback is a null list, which ends the task without a message, as an empty list
        // does.
        const MapObjectList wanted = task.GetVariableValue(mapObjects, nullptr);
        if (!wanted) return;
        for (const MapObjectPtr& object : *wanted) {
            // Empty entries and objects without an owning player are passed over, and the rest of
            // the list still counts.
            const ServerMapPlayer* player = object ? object->Owner() : nullptr;
            if (!player) continue;
            // The message has room for one team, which is that of the first player found. The list
            // is therefore expected to hold players of a single team.
            if (message->Players.empty()) message->PlayerTeam = player->Team();
            // Ids are added once per object, so a player who owns two of the objects appears
            // twice.
            message->Players.push_back(player->ClientId);
        }
        // Players is empty when no object had an owner. The reward alone is not worth a message,
        // so nothing is sent.
        if (!message->Players.empty()) MatchOf(task).SendToAll(message);
    }

    static void Fields(auto&& f) {
        using Self = SkillMostWantedGameMessageTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::mapObjects>);
        f(Member<&Self::amount>);
    }
};
static_assert(Registered<SkillMostWantedGameMessageTaskSpecification>);

// ---- Tutorials: to the player of one tank. Without a tank each completes at once. ----

/// A script with tasks of the client is named by its id: a game server could not read it.
void StartScript(const ServerMapObject& object, const auto& task) {
    // The explicit id wins, and the link is followed only when that id is empty. At least one of
    // the two has to be set. Both tutorial records can be passed because they use the same member
    // names.
    const std::string& id = task.InteractionScriptId.empty() ? task.InteractionScript->Id : task.InteractionScriptId;
    object.SendToOwner(std::make_shared<ToClient::TutorialEvent>(object.InstanceId(), id));
}

/// Starts a script on the client.
struct SkillMapObjectSendTutorialEventTaskSpecification final : InstantTaskSpecification {
    MapObjectVariable MapObject;
    Core::InteractionScriptSpecificationLink InteractionScript;
    std::string InteractionScriptId;

    void Run(SkillTask& task) const override {
        // Any map object will do here, not only a tank, because no answer is awaited. The task is
        // done as soon as the message is handed over.
        if (const MapObjectPtr object = ReadObject(task, MapObject)) StartScript(*object, *this);
    }

    static void Fields(auto&& f) {
        using Self = SkillMapObjectSendTutorialEventTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::InteractionScript>);
        f(Member<&Self::InteractionScriptId>);
    }
};
static_assert(Registered<SkillMapObjectSendTutorialEventTaskSpecification>);

/// Starts a script on the client, and waits for its answer without a time limit.
struct SkillMapObjectInteractionTaskSpecification final : Core::AbstractNextTaskSpecification {
    MapObjectVariable MapObject;
    Core::InteractionScriptSpecificationLink InteractionScript;
    std::string InteractionScriptId;
    // Receives the client's response when the task completes. It is not written when there was no
    // tank to ask.
    Variable<Common::TutorialResponseEventType> Result;

    // Waiting needs state that lasts beyond one call, so this record creates a task object instead
    // of offering a Run.
    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillMapObjectInteractionTaskSpecification;
        f(Extends<Self, Core::AbstractNextTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::InteractionScript>);
        f(Member<&Self::InteractionScriptId>);
        f(Member<&Self::Result>);
    }
};
static_assert(Registered<SkillMapObjectInteractionTaskSpecification>);

// The running side of the interaction. It handles no interrupt event, unlike the request task
// further down, so a response is the one ending it provides for once the script has started.
class SkillMapObjectInteractionTask final : public TaskOf<SkillMapObjectInteractionTaskSpecification, SkillTask> {
    using TaskOf::TaskOf;

    void OnStart() override {
        const auto tank = ReadObject<ServerTank>(*this, specification.MapObject);
        // Completing at once keeps the graph going; otherwise it would wait for a response that
        // nobody can send.
        if (!tank) return CompleteTask();
        StartScript(*tank, specification);
        // The response is stored in Result as part of completing, so tasks that follow can already
        // branch on it.
        Listen(tank->OnTutorialResponse,
               [this](auto&, auto response) { CompleteTask(specification.Result, response); });
    }
};

std::shared_ptr<SkillTask> SkillMapObjectInteractionTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillMapObjectInteractionTask>(*this, std::move(place));
}

/// Wakes the client's scripts that wait for this request.
struct SkillMapObjectSendInteractionRequestTaskSpecification final : InterruptableTaskSpecification {
    MapObjectVariable MapObject;
    std::string RequestId;
    // When false, the task completes in the same call that sends the request.
    bool WaitForClientRequest = false;  // for any answer

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillMapObjectSendInteractionRequestTaskSpecification;
        f(Extends<Self, InterruptableTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::RequestId>);
        f(Member<&Self::WaitForClientRequest>);
    }
};
static_assert(Registered<SkillMapObjectSendInteractionRequestTaskSpecification>);

class SkillMapObjectSendInteractionRequestTask final
    : public TaskOf<SkillMapObjectSendInteractionRequestTaskSpecification> {
    using TaskOf::TaskOf;

    // Sends the request first and decides afterwards whether to stay alive, so the client gets it
    // in both modes.
    void OnStart() override {
        const auto tank = ReadObject<ServerTank>(*this, specification.MapObject);
        if (!tank) return CompleteTask();
        tank->SendToOwner(std::make_shared<ToClient::InteractionRequest>(tank->InstanceId(), specification.RequestId));
        if (!specification.WaitForClientRequest) return CompleteTask();
        // The content of the response is ignored. A graph that needs it has to use the interaction
        // task, which stores it.
        Listen(tank->OnTutorialResponse, [this](auto&&...) { CompleteTask(); });
    }

    // Ends the wait early when the skill is interrupted. The request has already been sent and is
    // not taken back.
    void OnInterruptEvent(const SkillEventArgs&) override { CompleteTask(); }
};

std::shared_ptr<SkillTask> SkillMapObjectSendInteractionRequestTaskSpecification::CreateSkillTask(
    TaskPlace place) const {
    return std::make_shared<SkillMapObjectSendInteractionRequestTask>(*this, std::move(place));
}

}  // namespace

}  // namespace Vornholt::Game::Server
