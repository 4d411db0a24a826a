/*
 * Checks by picture how the inbox looks, once as a full screen with five mails and once as a
 * banner with a message of the day. Each test first prepares its data, and then has
 * LooksAsItShould judge the result under the given name.
 */
#include "screens/home/inbox/InboxScreen.h"
#include "screens/home/inbox/InboxTesting.h"
#include "ui/widgets/PicturesTesting.h"

namespace ui {
namespace {

class InboxPictures : public InboxTest {};

TEST_F(InboxPictures, AMailAmongOthers) {
    PutResource("coin", "", "presentable {icon: 'icon-currencies-soft'}");
    const std::string rewards = "rewards {entries {type: 'rss' i_d: 'coin' quantity: '500'}}";
    const std::pair<const char*, const char*> mails[] = {
        {"Welcome, Mirabel!", "notice"},
        {"Harbor Cup", "notice"},
        {"港からの贈り物", "reward"},
        {"Ein Geschenk von der Hafenmeisterin", "reward"},
        {"Thank you", "reward"}};
    for (const auto& [title, type] : mails) {
        // `type` is a C string: without std::string, == would compare pointers.
        const bool isReward = type == std::string("reward");
        Put(title,
            std::string("type: '") + type + "' icon: 'icon_side_menu_" +
                (isReward ? "mail_rewards" : "notices") +
                "' image_url: 'screen_bg_04' subtitle_localized {translated: 'From the harbour "
                "master'} body_localized {translated: 'Take this to get going. The others are "
                "waiting at the pier.'}",
            isReward ? rewards : "call_to_action {url: 'game://play'}");
    }
    Login();
    for (const auto& [title, type] : mails) {
        // Only the reward mails get a span of 53 hours; the notices pass a default Ticks.
        Send(title, type == std::string("reward") ? std::chrono::hours(53) : base::Ticks());
    }
    // One read mail among unread ones brings both row styles into the picture.
    inbox.SetReadBulletins({inbox.Bulletins()[1]->ID()}).Get();

    EXPECT_TRUE(LooksAsItShould(
        "screens/home/inbox", "Inbox",
        [](toolkit::Element& widgets) {
            const auto screen = UserInterface::Current().Documents().Instantiate("InboxScreen");
            const auto data = std::make_shared<InboxScreenData>();
            // Opens the third mail, one with rewards, by its reference ID: "about " and the title.
            data->OpenToBulletinID = "about 港からの贈り物";
            screen->Q<ScreenBase>()->Setup("InboxScreen", data, false);
            screen->AddClass("layer");
            widgets.Add(screen);
        },
        1.5f));
}

TEST_F(InboxPictures, AMessageOfTheDay) {
    // The time passed lies 53 hours after the server's own time, so it is in the future whenever
    // the test runs.
    PublishMessages({"title_localized {translated: 'Night market'} message_localized {translated: "
                     "'Double dust in all rifts'} image: 'screen_bg_01'"},
                    client.Server.Now() + std::chrono::hours(53));
    EXPECT_TRUE(LooksAsItShould("screens/home/inbox", "Banner", {}, 1));
}

}  // namespace
}  // namespace ui
