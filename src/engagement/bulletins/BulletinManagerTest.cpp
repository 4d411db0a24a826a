/*
 * Runs the inbox against a local server, so that calls reach a bulletin service and their effects
 * come back as replies and pushes. The fixture loads templates and logs in; the tests then send
 * mails, move the clock and compare Seen(), a one-line summary of the inbox. What arrives by push
 * has to be awaited with WaitFor or Settle. The leaderboard tests log in again after moving the
 * clock to fetch the mails with rewards. The last two tests need no client and check text
 * substitution and reward summaries.
 */
#include "engagement/bulletins/BulletinManager.h"

#include "economy/brokerage/ExchangeResult.h"
#include "economy/testing/EconomyTest.h"
#include "engagement/bulletins/BulletinTexts.h"
#include "events/assets/leaderboards/client/leaderboards.pb.h"
#include "events/assets/leaderboards/common/reward_tables.pb.h"
#include "localserver/BulletinService.h"
#include "localserver/LeaderboardsService.h"
#include "localserver/scores.pb.h"
#include "messaging/assets/bulletin/client/bulletin.pb.h"
#include "messaging/assets/bulletin/common/bulletin/compoundbulletin.pb.h"
#include "messaging/services/bulletin/common/v1/bulletin.pb.h"
#include "messaging/services/bulletin/game/v1/bulletin.methods.h"
#include "platform/assets/Any.h"
#include "platform/notifications/NotificationsManager.h"
#include "zek/assets/profile/common/playerprofile.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace engagement {
namespace {

using namespace std::chrono_literals;
using namespace messaging::assets::bulletin::common::bulletin;
using messaging::assets::bulletin::client::BulletinSubtemplate;
using messaging::assets::bulletin::client::BulletinTemplate;
using messaging::services::bulletin::common::v1::Bulletin;
using zek::assets::proto2any::common::Pack;

class BulletinManagerTest : public economy::EconomyTest {
protected:
    // The service and the assets have to be in place before the inbox requests its mails. $NAME
    // becomes the subtemplate's id, so a gift is titled Hello gift.
    BulletinManagerTest() : EconomyTest({platform::CreateManager<BulletinManager>}) {
        client.Server.Get<localserver::BulletinService>();
        PutResource("coin");
        PutTemplate("Hello $NAME");
        PutSubtemplate("gift", "rewards {entries {type: 'rss' i_d: 'coin' quantity: '5'}}");
        PutSubtemplate("news", "");
        client.LoadAssets();
        EconomyTest::Login();
        inbox.OnLogin().Get();
    }

    void PutTemplate(const std::string& title) {
        BulletinTemplate shown;
        shown.set_i_d("mail");
        shown.mutable_data()->set_type("bulletin:compound");
        CompoundBulletinTemplate texts;
        texts.mutable_title_localized()->set_translated(title);
        *shown.mutable_data()->mutable_type_data()->mutable_data() = Pack(texts);
        client.Assets.Put("bulletin", "mail", shown);
    }
    void PutSubtemplate(const std::string& id, const std::string& text) {
        auto subtemplate =
            platform::Parse<BulletinSubtemplate>("i_d: '" + id + "' template_i_d: 'mail' " + text);
        *subtemplate.mutable_payload()->mutable_data() = Pack(
            platform::Parse<CompoundBulletinPayload>("data {key: 'NAME' value: '" + id + "'}"));
        client.Assets.Put("bulletin", id, subtemplate);
    }

    /// Adds a leaderboard on which another player has 30 points. Rank 1 gets two rewards, and all
    /// others get one.
    void PutCup(std::optional<base::UtcTime> end = {}) {
        client.Server.Get<localserver::LeaderboardsService>();
        auto cup = platform::Parse<events::assets::leaderboards::client::Leaderboard>(
            "payout_id: 'payout' presentable {name_localized {translated: 'Cup'}}");
        // Without an end, the tests below expect a payout after each week with a score; with one,
        // they expect it after the end.
        if (end) *cup.mutable_end_date() = base::ToTimestamp(*end);
        client.Assets.Put("leaderboards", "cup", cup);
        client.Assets.Put("leaderboards", "payout",
                          platform::Parse<events::assets::leaderboards::common::RewardTable>(
                              "entries {from_rank: 1 to_rank: 1 rewards {entries {} entries {}}} "
                              "percentiles {top_percent: 100 rewards {entries {}}}"));
        client.Assets.Put("server-players", "ann", zek::assets::profile::common::PlayerProfile());
        client.Assets.Put(
            "server-players", "ann",
            platform::Parse<localserver::SavedScores>("scores {key: 'cup' value {value: 30}}"));
        PutTemplate("$LEADERBOARD $RANK");
        PutSubtemplate("ranked", "");
        client.LoadAssets();
    }

    /// Sends a mail from the server and waits until it has arrived.
    void Send(const std::string& definition) {
        // Starts to listen before sending, as a notification that came earlier would be missed.
        const auto arrived = base::FirstAsync(
            client.Get<platform::NotificationsManager>().ObserveNotification<Bulletin>());
        Bulletin bulletin;
        *bulletin.mutable_definition() =
            platform::Parse<messaging::services::bulletin::common::v1::Definition>(definition);
        client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
            client.Server.Get<localserver::BulletinService>().Send(player, bulletin);
        });
        arrived.Get();
        Settle();
    }

    /// Lists the titles of the mails with their flags.
    std::string Seen() const {
        std::string text;
        for (const auto& bulletin : inbox.Bulletins()) {
            // A mail without a compound presentable appears as a question mark. The star stands
            // for rewards and remains after they have been claimed.
            const auto* const shown = bulletin->TryGetPresentable<CompoundBulletinPresentable>();
            text += shown ? shown->Title : "?";
            if (bulletin->Read()) text += " read";
            if (bulletin->ClickedOn()) text += " clicked";
            if (bulletin->Claimed()) text += " claimed";
            if (bulletin->Rewards()) text += " *";
            text += ";";
        }
        return text;
    }
    // The index refers to the published list and shifts when a mail before it expires or is
    // deleted, so tests store the id of a mail that they need later.
    std::string IdOf(size_t index) const { return inbox.Bulletins().at(index)->ID(); }

    // Initialised after the base class, which holds the client, and before the constructor's body,
    // which already uses it.
    BulletinManager& inbox = client.Get<BulletinManager>();
};

TEST_F(BulletinManagerTest, MailsCanBeReadClaimedAndDeleted) {
    inbox.Debug_SendBulletin("gift").Get();
    inbox.Debug_SendBulletin("news").Get();
    WaitFor([&] { return inbox.Bulletins().size() == 2; });
    EXPECT_EQ(Seen(), "Hello gift *;Hello news;");
    const std::string gift = IdOf(0);
    // The click also makes the second mail count as read, as the next call doesn't name it. The id
    // that isn't held is dropped before sending.
    inbox.SetClickedOnBulletins({IdOf(1)}).Get();
    inbox.SetReadBulletins({gift, "unknown"}).Get();
    EXPECT_EQ(Seen(), "Hello gift read *;Hello news read clicked;");

    EXPECT_THROW(inbox.DeleteBulletins({gift}).Get(), base::InvalidOperationError);
    EXPECT_EQ(inbox.ClaimBulletins({gift}).Get()->TransactionEntries().at(0)->ID(), "coin");
    WaitFor([&] { return inbox.Bulletins().at(0)->Claimed() && ResourceQuantity("coin") == 5; });
    // One claimed mail makes the whole call fail, although the other isn't claimed.
    EXPECT_THROW(inbox.ClaimBulletins({gift, IdOf(1)}).Get(), base::InvalidOperationError);

    inbox.DeleteBulletins({gift}).Get();
    Settle();  // wait for the push about the deletion
    EXPECT_EQ(Seen(), "Hello news read clicked;");
    inbox.DeleteBulletins({IdOf(0)}).Get();
    EXPECT_EQ(Seen(), "") << "there was nothing to claim";
    inbox.Debug_SendBulletin("news").Get();
    WaitFor([&] { return inbox.Bulletins().size() == 1; });
    inbox.Debug_DeleteBulletin(IdOf(0)).Get();
    WaitFor([&] { return inbox.Bulletins().empty(); });
}

TEST_F(BulletinManagerTest, MailsExpireWhileTheyAreListed) {
    const auto at = [&](base::Ticks span) {
        return "expires_at {seconds: " +
               std::to_string((client.Server.Now() + span).UnixSeconds()) + "}";
    };
    Send("subtemplate_i_d: 'gift' " + at(1h));
    Send("subtemplate_i_d: 'news' " + at(2h));
    Send("subtemplate_i_d: 'news'");
    const std::string first = IdOf(0);
    EXPECT_EQ(inbox.Bulletins().size(), 3);
    // The extra second puts the clock past the first end. No login follows, so it is the timer in
    // Publish that removes the mail.
    client.Clock.Advance(1h + 1s);
    EXPECT_EQ(inbox.Bulletins().size(), 2);
    // The expired mail is still held, just no longer published. ClaimBulletins drops its id and
    // throws because no other remains.
    EXPECT_THROW(inbox.ClaimBulletins({first}).Get(), base::InvalidOperationError);
    client.Clock.Advance(1h);
    EXPECT_EQ(Seen(), "Hello news;");
}

TEST_F(BulletinManagerTest, MailsExpireAWeekAfterThePlayerIsDoneWithThem) {
    for (const char* const mail : {"gift", "gift", "news", "news"}) {
        Send("subtemplate_i_d: '" + std::string(mail) + "'");
    }
    // Of the two gifts, the first is now read and the second claimed. Of the two news, the first
    // is read and the last untouched.
    inbox.SetReadBulletins({IdOf(0), IdOf(2)}).Get();
    inbox.ClaimBulletins({IdOf(1)}).Get();
    const auto seenAfter = [this](base::Ticks span) {
        client.Clock.Advance(span);
        inbox.OnLogin().Get();
        return Seen();
    };
    EXPECT_EQ(seenAfter(6 * 24h),
              "Hello news;Hello gift read *;Hello gift read claimed *;Hello news read;");
    // After 7 days the claimed gift and the read news are gone. The other gift is read, but stays
    // because its reward is still open, and the unread news stays as well.
    EXPECT_EQ(seenAfter(24h), "Hello news;Hello gift read *;");
}

TEST_F(BulletinManagerTest, RanksOnLeaderboardsAreRewardedAfterEachWeekWithAScore) {
    PutCup();
    const auto seenAfter = [this](base::Ticks span) {
        client.Clock.Advance(span);
        inbox.OnLogin().Get();
        return Seen();
    };
    Give("score", "cup", 10);
    EXPECT_EQ(seenAfter(0s), "");
    EXPECT_EQ(seenAfter(7 * 24h), "Cup 2 *;");
    EXPECT_EQ(seenAfter(7 * 24h), "Cup 2 *;") << "there was no score in this week";
    Give("score", "cup", 30);
    EXPECT_EQ(seenAfter(7 * 24h), "Cup 2 *;Cup 1 *;");
    // Rank 2 falls under the percentile entry with one reward, while rank 1 has an entry of its
    // own with two.
    EXPECT_EQ(inbox.Bulletins()[0]->RewardList()->entries_size(), 1);
    EXPECT_EQ(inbox.Bulletins()[1]->RewardList()->entries_size(), 2);
}

TEST_F(BulletinManagerTest, ALeaderboardThatReturnsNextYearStartsWithoutOldScores) {
    PutCup(base::Clock::Now() + 24h);
    // If the 20 points of the first year were added to those of the second, 40 would beat ann's
    // 30, and the second title would be Cup 1.
    for (const char* const seen : {"Cup 2 *;", "Cup 2 *;Cup 2 *;"}) {
        Give("score", "cup", 20);
        client.Clock.Advance(localserver::LeaderboardsService::Year);
        PutCup(base::Clock::Now() + 24h);
        inbox.OnLogin().Get();
        EXPECT_EQ(Seen(), seen);
    }
}

TEST_F(BulletinManagerTest, PointsWonAfterTheEndOfALeaderboardCountForTheNextYear) {
    PutCup(base::Clock::Now() + 24h);
    Give("score", "cup", 10);
    client.Clock.Advance(25h);
    // If these points counted for the year that has ended, they would beat ann's 30, and the first
    // mail would say Cup 1.
    Give("score", "cup", 40);
    // It is 25 hours after the start, so an hour ago is the old end, and the new one lies exactly
    // a year after it.
    PutCup(base::Clock::Now() - 1h + localserver::LeaderboardsService::Year);
    inbox.OnLogin().Get();
    EXPECT_EQ(Seen(), "Cup 2 *;");
    client.Clock.Advance(localserver::LeaderboardsService::Year);
    inbox.OnLogin().Get();
    EXPECT_EQ(Seen(), "Cup 2 *;Cup 1 *;");
}

TEST_F(BulletinManagerTest, FollowsTheConfigData) {
    Send("subtemplate_i_d: 'gift'");
    // This subtemplate doesn't exist yet, so the mail is held but not shown until the assets are
    // loaded again.
    Send("subtemplate_i_d: 'late'");
    EXPECT_EQ(Seen(), "Hello gift *;");
    int changes = 0;
    const auto sub = inbox.Bulletins()[0]->Changed().Subscribe([&changes] { ++changes; });
    PutTemplate("$NAME!");
    PutSubtemplate("gift", "");
    PutSubtemplate("late", "");
    client.LoadAssets();
    EXPECT_EQ(Seen(), "gift!;late!;");
    EXPECT_GT(changes, 1);
}

TEST_F(BulletinManagerTest, ALogoutClearsThePlayersMails) {
    Send("subtemplate_i_d: 'gift'");
    // Keeps the reply back until after the logout. When it comes, it mustn't bring any mail back,
    // and the waiting task still has to finish.
    const auto answer = client.Server.HoldNext(
        messaging::services::bulletin::game::v1::BulletinServiceMethods::SetReadBulletins);
    const auto read = inbox.SetReadBulletins({IdOf(0)});
    inbox.OnLogout().Get();
    EXPECT_EQ(Seen(), "");
    answer();
    read.Get();
    EXPECT_EQ(Seen(), "");
}

TEST(BulletinTexts, ReplaceVariables) {
    // The lookup returns an unknown name unchanged, so the output shows what was taken as the
    // name. In x-$COUNT-y the hyphen belongs to it, so the lookup isn't asked for COUNT. A full
    // stop or another $ ends the name. A $ without a name stays, as in $$COUNT, where the second
    // one starts the variable.
    const std::pair<const char*, const char*> cases[] = {
        {"You got $COUNT items", "You got 3 items"},
        {"$COUNT.", "3."},
        {"Cost: 5$", "Cost: 5$"},
        {"$ each", "$ each"},
        {"$$COUNT", "$3"},
        {"$MISSING!", "MISSING!"},
        {"$COUNT$COUNT", "33"},
        {"x-$COUNT-y", "x-COUNT-y"},
        {"$Größe。", "Größe。"},
    };
    for (const auto& [text, expected] : cases) {
        EXPECT_EQ(MessagingUtil::Substitute(
                      text, [](const std::string& name) { return name == "COUNT" ? "3" : name; }),
                  expected);
    }
}

TEST(BulletinTexts, SummarizeTheRewardsOfClaimedMails) {
    economy::ExchangeResult::Message message;
    const auto add = [&](const std::string& line) {
        *message.add_ledger() = platform::Parse<economy::LedgerResult::Message>(line);
    };
    const auto reward = [](const std::string& quantity) {
        const auto field = [](const std::string& key, const std::string& value) {
            return "fields {key: '" + key + "' value {string_value: '" + value + "'}}";
        };
        return "values {struct_value {" + field("id", "coin") + field("t", "rss") +
               (quantity.empty() ? "" : field("q", quantity)) + "}}";
    };
    // Four rewards give three lines. 2.5 is kept, and the 3 loses its sign and spaces. Of the last
    // two, one without a number and one without a quantity, just one is listed, with a quantity of
    // 1.
    const std::string extra = "extra {fields {key: 'rew' value {list_value {" + reward("2.5") +
                              reward(" +3 ") + reward("many") + reward("") + "}}}}";
    // The three lines carry the same extra, but just the first counts: the second takes a mail
    // instead of giving one, and the third isn't about a mail. The entry id e shows that a reward
    // keeps the data of the line it came from.
    add("type: 'bul' op: OP_GIVE exchange_entry_i_d: 'e' " + extra);
    add("type: 'bul' op: OP_TAKE " + extra);
    add("type: 'rss' op: OP_GIVE " + extra);
    std::string seen;
    const economy::ExchangeResult result(message);
    for (const auto& line :
         MessagingUtil::GetBulletinRewardsFromLedger(result.TransactionEntries())) {
        seen += line->Type() + " " + line->ID() + " " + line->Quantity() + " of " +
                line->Line().exchange_entry_i_d() + ";";
    }
    EXPECT_EQ(seen, "rss coin 2.5 of e;rss coin 3 of e;rss coin 1 of e;");
}

}  // namespace
}  // namespace engagement
