#pragma once

#include "economy/testing/EconomyTest.h"
#include "engagement/bulletins/BulletinManager.h"
#include "messaging/assets/bulletin/client/bulletin.pb.h"
#include "messaging/assets/bulletin/common/bulletin/compoundbulletin.pb.h"
#include "messaging/assets/bulletin/common/bulletin/simplebulletin.pb.h"
#include "messaging/services/bulletin/common/v1/bulletin.pb.h"
#include "platform/assets/Any.h"

namespace ui {

/// For tests: publishes messages of the day to the interface. Each string is a message's config in
/// text format.
void PublishMessages(const std::vector<std::string>& messages,
                     std::optional<base::UtcTime> end = {});

/// A test fixture: a client that is connected to the interface, and a server to which tests add
/// mails.
class InboxTest : public economy::EconomyTest {
protected:
    InboxTest();
    ~InboxTest() override;

    /// Adds a mail to the server's content, with the title as its ID. `texts` are fields of
    /// `Texts`, which is a `CompoundBulletinTemplate` or the template of simple mails; `more` are
    /// fields of the subtemplate.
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
    /// Sends the mail, and returns once it is in the inbox. It expires after `span`, or never if
    /// that is 0.
    void Send(const std::string& title, base::Ticks span = {});
    void Login();

    engagement::BulletinManager& inbox = client.Get<engagement::BulletinManager>();
};

}  // namespace ui
