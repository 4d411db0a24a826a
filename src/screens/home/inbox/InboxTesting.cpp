/*
 * Sets up a client, a server and the interface's store for inbox tests. The constructor registers
 * the red dots and hands the client's root to the store, and Login brings up the managers in turn.
 * Send works through the server and waits for the client to receive the mail, while
 * PublishMessages skips the server and dispatches to the store directly. That store belongs to a
 * singleton, so the destructor destroys it to keep state out of the next test.
 */
#include "screens/home/inbox/InboxTesting.h"

#include "engagement/motd/MotdManager.h"
#include "engagement/reddots/TrovRedDots.h"
#include "landing/assets/motd/client/motd.pb.h"
#include "localserver/BulletinService.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"

namespace ui {

// All messages of one call share the same end.
void PublishMessages(const std::vector<std::string>& messages, std::optional<base::UtcTime> end) {
    using engagement::MotdMessage;
    std::vector<engagement::MotdMessagePtr> all;
    for (const std::string& text : messages) {
        const platform::TypedAsset<MotdMessage::Message> asset{
            platform::AssetId::Create("", "", ""),
            std::make_shared<const MotdMessage::Message>(
                platform::Parse<MotdMessage::Message>(text)),
            {end}};
        all.push_back(std::make_shared<const MotdMessage>(asset));
    }
    using Connector = std::remove_cvref_t<decltype(RootSelectors::MotdMessagesConnector)>;
    GameUIManager::Instance().Store.Dispatch(Connector::AddAll(all));
}

InboxTest::InboxTest()
    : EconomyTest({platform::CreateManager<engagement::BulletinManager>,
                   platform::CreateManager<engagement::RedDotManager>}) {
    client.Server.Get<localserver::BulletinService>();
    engagement::TrovRedDotSetup::RegisterAll(client.Get<engagement::RedDotManager>(), *client.Root,
                                             "");
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
}

InboxTest::~InboxTest() { GameUIManager::Destroy(); }

void InboxTest::Send(const std::string& title, base::Ticks span) {
    // Counted before sending, because the wait below recognizes the arrival by a larger inbox. A
    // count taken afterwards could already include the mail, and the wait would not end.
    const size_t before = inbox.Bulletins().size();
    localserver::BulletinService::Bulletin mail;
    mail.mutable_definition()->set_subtemplate_i_d(title);
    mail.mutable_definition()->set_reference_i_d("about " + title);
    // A negative span also leaves the expiry unset, so it doesn't produce an expired mail.
    if (span > base::Ticks()) {
        *mail.mutable_definition()->mutable_expires_at() =
            base::ToTimestamp(client.Server.Now() + span);
    }
    client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
        client.Server.Get<localserver::BulletinService>().Send(player, mail);
    });
    WaitFor([&] { return inbox.Bulletins().size() > before; });
}

void InboxTest::Login() {
    client.LoadAssets();
    EconomyTest::Login();
    inbox.OnLogin().Get();
    client.Get<engagement::RedDotManager>().OnLogin().Get();
}

}  // namespace ui
