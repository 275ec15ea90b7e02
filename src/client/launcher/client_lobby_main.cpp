/*
 * Brings up the lobby scene and winds it down again. OnWake builds the view model, or turns to
 * reconnecting when there is no link to the lobby; lobbyViewModel_ then stays empty, which makes
 * OnStart return at once and OnDestroy skip the deactivation. OnStart prepares caches and pool,
 * presents the view, and only then lets in the waiting messages. Preloading the tanks, the
 * suspension notice and the tutorials run on as routines, so that OnStart does not wait for them.
 */
#include "client/launcher/client_lobby_main.h"

#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "client/context/social/social_service.h"
#include "engine/core/field_table.h"
#include "engine/core/log.h"
#include "engine/core/scenes.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/loading/common_context.h"
#include "game/core/loading/shared_resources.h"
#include "game/core/pool/world_object_pool_manager.h"
#include "nls/nls_adapter.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/account_settings.h"
#include "protocol/lobby/leaderboards.h"
#include "protocol/lobby/match_making.h"
#include "ui/framework/interface_resources.h"
#include "ui/framework/layout_controls.h"
#include "ui/framework/message_pop_ups.h"
#include "ui/lobby/shell/client_lobby_view_model.h"

namespace Vornholt::Game::Client {

using Engine::Routine;

namespace {

static_assert(Engine::Registered<ClientLobbyMain>);

// OnStart switches both caches on, OnDestroy and OnLowMemory switch them off. After a low memory
// warning this code leaves them off until OnStart runs again.
void CacheInterfaceResources(bool enabled) {
    UI::BadgeInterfaceResources::SetCacheEnabled(enabled);
    UI::MetaGameInterfaceResources::SetCacheEnabled(enabled);
}

std::shared_ptr<Core::WorldObjectPoolManager> NewUiPool() {
    // A root left from an earlier pool goes first, so that no second object named UiPool stands
    // beside the new one.
    if (SceneObject* old = SceneObject::Find("UiPool")) Engine::Destroy(old);
    SceneObject* root = SceneObject::Create("UiPool");
    Engine::Scenes::KeepAlive(root);
    return std::make_shared<Core::WorldObjectPoolManager>(root);
}

/// One after another, once the first screen stands.
Routine PreloadTanks(std::vector<std::string> tankIds) {
    co_await Engine::Seconds(1);
    // The ids were passed by value, since the routine outlives the call that started it and a
    // reference could dangle after the first wait.
    for (const std::string& id : tankIds) {
        // The condition owns the request, which keeps it alive while it is polled. The next tank
        // is requested only when this one has loaded, so one request is pending at a time.
        const auto isLoaded = [request = Context().ResourceManager().GetMapObjectSpecificationAsync(id)] {
            return request.Loaded();
        };
        co_await Engine::Until(isLoaded);
    }
}

Routine ShowSuspension() {
    namespace Texts = StaticStringResource;
    using PopUp = UI::GenericMessagePopUpViewModel;
    // The routine keeps its own share of the notice, so that it can go on asking IsActive whatever
    // the pop-up manager does with its share.
    const auto notice = std::make_shared<PopUp>(Texts::AccountSuspendedTitle(), Texts::AccountSuspendedContent(),
                                                Texts::GenericPopUpPositiveButtonOK(), PopUp::ClosePopUp, "", nullptr);
    Context().PopUpManager->ShowPopUp(notice);
    const auto isGone = [&] { return !notice->IsActive(); };
    co_await Engine::Until(isGone);
}

Routine PerformEnterLobbyOperations() {
    const auto& suspension = Data().ServiceToResolveSuspension;
    // The notice needs both the flag and a ServiceId. Awaiting it holds the tutorials back until
    // the pop-up is gone.
    if (suspension && suspension->AccountIsSuspended && suspension->ServiceId) co_await ShowSuspension();
    if (const auto& startTutorials = LobbyShell::Current().StartTutorials) co_await startTutorials();
}

/// What the player was in when the link to the lobby was lost has ended with it.
void TellWhatHasEnded() {
    using enum FromLobby::MatchMakeResponse::MMStatus;
    auto& answer = Data().MatchMakeResponse;
    // Worked out before Take, which empties the very answer that is examined here.
    const bool wasSearching = answer && (answer->Status == INPROGRESS || answer->Status == RETRY);
    if (wasSearching) answer.Take();
    // TellOfLostGroup stands first so that it is called whether or not there was a search. If it
    // returns true, the message about the search is left out.
    if (!Data().SocialService().TellOfLostGroup() && wasSearching)
        LobbyShell::Current().ShowMessage(StaticStringResource::PopUpConnectingLostHeader(),
                                          NLS::Localize("ui.lost.search"), false);
}

Routine AnnounceNewSeason(double seconds) {
    co_await Engine::Seconds(seconds);
    Context().NotificationManager.SetNotification("Leaderboard/NewSeason/", true);
}

}  // namespace

void ClientLobbyMain::OnWake() {
    if (!Context().Lobby()) return ReconnectConnections();
    Engine::Scenes::ReleaseUnusedAssets();
    ClientMain::OnWake();
    // A tutorial that a match or a lost link has interrupted would block the back key, and every other one.
    Context().HighlightManager.ClearHighlights();
    lobbyViewModel_ = UI::ClientLobbyViewModel::Create(*this, Context().Lobby(), Context().IsReturningFromMatch);
}

void ClientLobbyMain::OnStart() {
    if (!lobbyViewModel_) return;
    ClientMain::OnStart();
    ClientContext& context = Context();
    CacheInterfaceResources(true);
    // The pool belongs to the context and not to this object, so a later lobby finds it there and
    // only has to clear its cache.
    if (!context.UiPool) context.UiPool = NewUiPool();
    // Tanks are spared, since PreloadTanks would otherwise have to load them again. OnLowMemory
    // clears without this flag.
    context.ResourceManager().ClearCache(Core::CachedResourceLoader::ClearFlags::DontClearTanks);
    context.UiPool->ClearCache();
    StartRoutine(PreloadTanks(context.SharedResources()->TankIds));

    LobbyView->Present(lobbyViewModel_);
    lobbyViewModel_->Activate();
    context.DataContext.SocialService().OfferGroupInvitation();
    TellWhatHasEnded();
    // Only now: the result of the match is among them, and the root must hear it.
    if (context.Lobby()) context.Lobby()->ProcessPendingMessages();
    // A season may have begun meanwhile.
    ToLobby::RequestLeaderboardData season;
    season.Verbosity = ToLobby::RequestLeaderboardData::RequestType::Short;
    SendToLobby(season);
    StartRoutine(PerformEnterLobbyOperations());
}

void ClientLobbyMain::ScheduleNewSeasonNotification(double hours) {
    // The old countdown ends first, so that rescheduling leaves one notification pending and not
    // two. Hours become seconds: 1.5 gives 5400.
    seasonScheduler_.Stop();
    seasonScheduler_ = StartRoutine(AnnounceNewSeason(hours * 60 * 60));
}

void ClientLobbyMain::OnPause(bool paused) {
    ClientMain::OnPause(paused);
    // Only going into the pause aborts the search; coming back sends nothing.
    if (paused) SendToLobby(ToLobby::AbortMatchMaking());
}

void ClientLobbyMain::OnLowMemory() {
    CacheInterfaceResources(false);
    Context().ResourceManager().ClearCache();
    // The warning may come before OnStart has made the pool.
    if (Context().UiPool) Context().UiPool->ClearCache();
    Core::CommonContext::Current().ClearAllAssetCaches();
    Logger::Get("ClientLobbyMain").Warn("low memory warning during meta game");
}

void ClientLobbyMain::OnDestroy() {
    CacheInterfaceResources(false);
    ClientMain::OnDestroy();
    // There is no view model if OnWake found no link.
    if (lobbyViewModel_) lobbyViewModel_->Deactivate();
}

}  // namespace Vornholt::Game::Client
