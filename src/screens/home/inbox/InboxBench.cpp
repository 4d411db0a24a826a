/*
 * Measures how the time to open the inbox grows with the number of mails. A test client serves a
 * given number of bulletins, its root goes into the interface's store, and the screen is opened
 * repeatedly to obtain a median. The benchmark does this for 50 and for 1000 mails and judges the
 * ratio, which depends less on the machine than a time would.
 */
#include "base/Bench.h"
#include "engagement/bulletins/BulletinManager.h"
#include "messaging/assets/bulletin/client/bulletin.pb.h"
#include "messaging/assets/bulletin/common/bulletin/simplebulletin.pb.h"
#include "messaging/services/bulletin/game/v1/bulletin.methods.h"
#include "platform/assets/Any.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/testing/Parse.h"
#include "platform/testing/TestClient.h"
#include "screens/ScreensTesting.h"
#include "screens/home/inbox/InboxScreen.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"

using namespace ui;

namespace {

using namespace messaging::assets::bulletin;
using namespace messaging::services::bulletin::game::v1;

double SecondsToOpen(int mails) {
    platform::TestClient client({platform::CreateManager<platform::NotificationsManager>,
                                 platform::CreateManager<engagement::BulletinManager>});
    auto shown =
        platform::Parse<client::BulletinTemplate>("i_d: 'm' data {type: 'bulletin:simple'}");
    *shown.mutable_data()->mutable_type_data()->mutable_data() =
        zek::assets::proto2any::common::Pack(
            platform::Parse<common::bulletin::SimpleBulletinTemplate>(
                "title_localized {translated: 'A gift for you'}"));
    // Template and subtemplate share the ID "m", and each mail refers to the latter, so the runs
    // differ in the number of mails and not in their content.
    client.Assets.Put("bulletin", "m", shown);
    client.Assets.Put("bulletin", "m",
                      platform::Parse<client::BulletinSubtemplate>("i_d: 'm' template_i_d: 'm'"));
    client.LoadAssets();
    GetBulletinsAtLoginResponse all;
    for (int i = 0; i < mails; ++i) {
        auto& mail = *all.add_bulletins();
        mail.set_bulletin_i_d(std::to_string(i));
        mail.mutable_definition()->set_subtemplate_i_d("m");
    }
    client.Server.Handle(BulletinServiceMethods::GetBulletinsAtLogin,
                         [all](const auto&, localserver::Call&) { return all; });
    // Needs the handler registered above, and comes before the timing, so the login request is not
    // part of the result.
    client.Get<engagement::BulletinManager>().OnLogin().Get();

    TestInterface test;
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
    toolkit::Panel& panel = test.Interface.PanelOf({});
    // Each of the 31 samples covers building the document, three ticks, one paint and the removal.
    const double seconds = base::MedianSeconds(31, [&] {
        const auto document = test.Interface.Documents().Instantiate("InboxScreen");
        document->AddClass("layer");
        document->Q<ScreenBase>()->Setup("InboxScreen", std::make_shared<InboxScreenData>(), false);
        panel.Root().Add(document);
        for (int frame = 0; frame < 3; ++frame) panel.Tick(0.016f);
        panel.Paint();
        document->RemoveFromHierarchy();
    });
    // Destroys the store before `client` goes out of scope, so the next run does not start with
    // this client's root.
    GameUIManager::Destroy();
    return seconds;
}

}  // namespace

static void OpeningAnInboxOf1000MailsAgainstOneOf50(benchmark::State& state) {
    double ratio = 0;
    for (auto _ : state) {
        const double few = SecondsToOpen(50);
        state.counters["ms_of_50"] = few * 1e3;
        ratio = SecondsToOpen(1000) / few;
    }
    // 4 ms for 50 mails and 6 ms for 1000 would give 1.5, against a goal of 2 for twenty times the
    // mails.
    base::Goal(state, ratio, 2);
}
BENCHMARK(OpeningAnInboxOf1000MailsAgainstOneOf50)->Iterations(1);
