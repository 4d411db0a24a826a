/*
 * Measures whether opening the inbox stays quick as the number of mails grows. A fixture fills a
 * local server with mails and logs in, then times how long the screen takes to be created, set up,
 * ticked and painted. The benchmark compares two sizes and judges their ratio, which depends less
 * on the machine's speed than a time does.
 */
#include "base/Bench.h"
#include "messaging/services/bulletin/game/v1/bulletin.pb.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/home/inbox/InboxScreen.h"
#include "ui/home/inbox/InboxTesting.h"

using namespace ui;

namespace {

class Inbox : public InboxTest {
public:
    // The handler must be in place before the login, which is when the mails are requested. All
    // mails share the definition "Gift" and differ only in their ids, "0" to "49" for 50 mails.
    explicit Inbox(int mails) {
        using namespace messaging::services::bulletin::game::v1;
        Put("Gift", "type: 'reward' icon: 'icon_side_menu_mail_rewards'",
            "rewards {entries {type: 'rss' i_d: 'coin' quantity: '5'}}");
        GetBulletinsAtLoginResponse all;
        for (int i = 0; i < mails; ++i) {
            auto& mail = *all.add_bulletins();
            mail.set_bulletin_i_d(std::to_string(i));
            mail.mutable_definition()->set_subtemplate_i_d("Gift");
        }
        client.Server.Handle<GetBulletinsAtLoginRequest, GetBulletinsAtLoginResponse>(
            "messaging.services.bulletin.game.v1.BulletinService", "GetBulletinsAtLogin",
            [all](const auto&, localserver::Call&) { return all; });
        Login();
    }

    double SecondsToOpen() {
        TestInterface test;
        toolkit::Panel& panel = test.Interface.PanelOf({});
        // The median of 31 openings keeps single slow runs from deciding the result.
        return base::MedianSeconds(31, [&] {
            const auto screen = test.Interface.Documents().Instantiate("InboxScreen");
            screen->AddClass("layer");
            screen->Q<ScreenBase>()->Setup("InboxScreen", std::make_shared<InboxScreenData>(),
                                           false);
            panel.Root().Add(screen);
            // Three frames of 16 ms let work that the screen spreads over its first frames count
            // too.
            for (int frame = 0; frame < 3; ++frame) panel.Tick(0.016f);
            panel.Paint();
            // Each run has to start without the screen of the run before; the removal is part of
            // the measured time.
            screen->RemoveFromHierarchy();
        });
    }

private:
    // A test fixture is abstract until this is defined, and here it is created directly, without a
    // test.
    void TestBody() override {}
};

}  // namespace

static void OpeningAnInboxOf1000MailsAgainstOneOf50(benchmark::State& state) {
    double ratio = 0;
    for (auto _ : state) {
        const double few = Inbox(50).SecondsToOpen();
        ratio = Inbox(1000).SecondsToOpen() / few;
        state.counters["ms_of_50"] = few * 1e3;
    }
    // With 20 times the mails, opening may take at most about twice as long: 5 ms against 8 ms
    // gives a ratio of 1.6, which is within the goal.
    base::Goal(state, ratio, 2);
}
// One iteration is enough, as it already takes 31 samples of each size.
BENCHMARK(OpeningAnInboxOf1000MailsAgainstOneOf50)->Iterations(1);
