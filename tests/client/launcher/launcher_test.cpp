#include <sys/stat.h>

#include "client/context/cached_prefs.h"
#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "dev/devlobby/account_store.h"
#include "engine/services/preferences.h"
#include "nls/static_string_resource.h"
#include "support/player/test_player.h"

namespace Vornholt::Game::Client {

namespace Texts = StaticStringResource;

TEST(Launcher, MakesAGuestAccountAndComesBackToItUnasked) {
    TestPlayer player;
    player.Start();
    player.WaitFor("LoginChoice", 1);
    player.Picture("launcher");
    player.ChooseGuest();
    player.WaitForScene("ClientLobby", 1);
    const std::string name = ClientContext::Current().GetFullPlayerName();
    EXPECT_TRUE(name.starts_with("Guest."));
    player.Wait(1);
    player.Picture("lobby");

    player.Kill();
    player.Start();
    player.WaitForScene("ClientLobby", 2);
    EXPECT_EQ(ClientContext::Current().GetFullPlayerName(), name);
    EXPECT_EQ(player.Lobby().Accounts().All().size(), 1u);
}

}  // namespace Vornholt::Game::Client
