#include "../pages/stranger.h"
#include "backend/host/local_backend.h"

namespace game {

using FullDisk = Stranger;

TEST_F(FullDisk, ThePlayerReadsWhyAndTriesAgainAlsoWhenTheMenuWasThereAlready) {
    ReachHome();
    Store& players = static_cast<LocalBackend&>(Backend::Get()).Player().store();
    players.Run("PRAGMA query_only = ON");            // as if there were no room
    ApplicationContext::current()->Restart();
    Tap("Try again");                                 // in vain
    ASSERT_TRUE(Until([] { return bool(Find("Try again")); }));
    for (int tries = 0; tries < 2; ++tries) EXPECT_TRUE(Logged("[Login Manager]") && Logged("HandlePlayFabLoginFailed"));
    players.Run("PRAGMA query_only = OFF");
    Tap("Try again");
    EXPECT_TRUE(Until([] { return bool(Find("Fly")); }));
}

}  // namespace game
