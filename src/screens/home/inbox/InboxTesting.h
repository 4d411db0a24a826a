#pragma once

#include "economy/testing/EconomyTest.h"
#include "engagement/bulletins/BulletinManager.h"
#include "messaging/assets/bulletin/client/bulletin.pb.h"
#include "messaging/assets/bulletin/common/bulletin/compoundbulletin.pb.h"
#include "messaging/assets/bulletin/common/bulletin/simplebulletin.pb.h"
#include "messaging/services/bulletin/common/v1/bulletin.pb.h"
#include "platform/assets/Any.h"

namespace ui {

/// For tests: gives the interface these messages of the day, each the text of its config.
void PublishMessages(const std::vector<std::string>& messages,
                     std::optional<base::UtcTime> end = {});

/// For tests: a player's client that the interface knows, and mails for it.
class InboxTest : public economy::EconomyTest {
protected:
    InboxTest();
    ~InboxTest() override;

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
    void Send(const std::string& title, base::Ticks span = {});
    void Login();

    engagement::BulletinManager& inbox = client.Get<engagement::BulletinManager>();
};

}  // namespace ui
