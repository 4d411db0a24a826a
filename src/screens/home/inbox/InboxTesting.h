#pragma once

#include "economy/testing/EconomyTest.h"
#include "engagement/bulletins/BulletinManager.h"
#include "engagement/motd/MotdManager.h"
#include "engagement/reddots/TrovRedDots.h"
#include "landing/assets/motd/client/motd.pb.h"
#include "localserver/BulletinService.h"
#include "messaging/assets/bulletin/client/bulletin.pb.h"
#include "messaging/assets/bulletin/common/bulletin/compoundbulletin.pb.h"
#include "messaging/assets/bulletin/common/bulletin/simplebulletin.pb.h"
#include "messaging/services/bulletin/common/v1/bulletin.pb.h"
#include "platform/assets/Any.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"

namespace ui {

/// For tests: gives the interface these messages of the day, each the text of its config.
inline void PublishMessages(const std::vector<std::string>& messages,
                            std::optional<base::UtcTime> end = {}) {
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

/// For tests: a player's client that the interface knows, and mails for it.
class InboxTest : public economy::EconomyTest {
protected:
    InboxTest()
        : EconomyTest({platform::CreateManager<engagement::BulletinManager>,
                       platform::CreateManager<engagement::RedDotManager>}) {
        client.Server.Get<localserver::BulletinService>();
        engagement::TrovRedDotSetup::RegisterAll(client.Get<engagement::RedDotManager>(),
                                                 *client.Root, "");
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
    }
    ~InboxTest() override { GameUIManager::Destroy(); }

    /// Mails have the title as their id. The texts are those of a `CompoundBulletinTemplate`, or of
    /// a simple one; `more` are fields of the subtemplate.
    template <class Texts = messaging::assets::bulletin::common::bulletin::CompoundBulletinTemplate>
    void Put(const std::string& title, const std::string& texts, const std::string& more = "") {
        using zek::assets::proto2any::common::Pack;
        constexpr bool isSimple = !requires(Texts t) { t.icon(); };
        messaging::assets::bulletin::client::BulletinTemplate shown;
        shown.set_i_d(title);
        shown.mutable_data()->set_type(isSimple ? "bulletin:simple" : "bulletin:compound");
        *shown.mutable_data()->mutable_type_data()->mutable_data() =
            Pack(platform::Parse<Texts>("title_localized {translated: '" + title + "'} " + texts));
        client.Assets.Put("bulletin", title, shown);
        client.Assets.Put("bulletin", title,
                          platform::Parse<messaging::assets::bulletin::client::BulletinSubtemplate>(
                              "i_d: '" + title + "' template_i_d: '" + title + "' " + more));
    }
    /// Once the mail is in the inbox. It stays there for that long; 0 is for ever.
    void Send(const std::string& title, base::Ticks span = {}) {
        const size_t before = inbox.Bulletins().size();
        localserver::BulletinService::Bulletin mail;
        mail.mutable_definition()->set_subtemplate_i_d(title);
        mail.mutable_definition()->set_reference_i_d("about " + title);
        if (span > base::Ticks()) {
            *mail.mutable_definition()->mutable_expires_at() =
                base::ToTimestamp(client.Server.Now() + span);
        }
        client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
            client.Server.Get<localserver::BulletinService>().Send(player, mail);
        });
        WaitFor([&] { return inbox.Bulletins().size() > before; });
    }
    void Login() {
        client.LoadAssets();
        EconomyTest::Login();
        inbox.OnLogin().Get();
        client.Get<engagement::RedDotManager>().OnLogin().Get();
    }

    engagement::BulletinManager& inbox = client.Get<engagement::BulletinManager>();
};

}  // namespace ui
