/*
 * Tests InboxScreen from the player's side: the tests click rows and buttons, and compare what is
 * shown as short strings. The fixture prepares three mails, whose types and rewards decide which
 * filter shows them. Tests change mails directly through `inbox`, while the messages that the
 * screen sends are caught by listeners, and one test also answers them itself.
 */
#include "screens/home/inbox/InboxScreen.h"

#include "economy/brokerage/BrokerageChoicesManager.h"
#include "engagement/links/LinkRoutingManager.h"
#include "screens/ScreensTesting.h"
#include "screens/home/inbox/InboxListItem.h"
#include "screens/home/inbox/InboxTesting.h"
#include "toolkit/controls/Button.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/menus/FetchedContent.h"
#include "ui/widgets/menus/SideMenu.h"

namespace ui {
namespace {

using messaging::assets::bulletin::common::bulletin::SimpleBulletinTemplate;

// The using-declaration picks the member Test of TestScreens. Without it the name would be
// ambiguous, because the other base brings in the class name of testing::Test.
class InboxScreenTest : public InboxTest, protected TestScreens {
protected:
    using TestScreens::Test;

    InboxScreenTest() {
        PutResource("coin");
        // Gift is typed as a notice but has rewards, Prize is typed as a reward but has none. Both
        // pass the Rewards filter, and only News passes Notices.
        Put("Gift", "type: 'notice'", "rewards {entries {type: 'rss' i_d: 'coin' quantity: '5'}}");
        Put("News", "type: 'notice'");
        Put("Prize", "type: 'reward'");
        Login();
        for (const char* const title : {"Gift", "News", "Prize"}) Send(title);
    }

    InboxScreen& Open(const std::string& about = "") {
        const auto data = std::make_shared<InboxScreenData>();
        data->OpenToBulletinID = about;
        return Show<InboxScreen>(data);
    }
    /// Returns the titles of the rows, with "*" for unclaimed rewards, "~" for read mails, and "<"
    /// for the open one.
    std::string Rows() {
        Test.Application.Run(3);
        std::string text = MustQ<toolkit::Label>(Screen(), "list-heading").Text() + ":";
        for (InboxListItem* const row : Screen().All<InboxListItem>()) {
            text += " " + MustQ<toolkit::Label>(*row, "title").Text();
            if (row->HasClass("inbox-item--unclaimed")) text += "*";
            if (row->HasClass("inbox-item--read")) text += "~";
            if (row->HasClass("item--selected")) text += "<";
        }
        return text;
    }
    /// Returns the labels of a row's buttons, with "-" after those that are disabled.
    std::string Buttons(const char* row) {
        std::string text;
        for (StandardButton* const button : MustQ<StandardButtonRow>(Screen(), row).GetButtons()) {
            const StandardButtonData& data = *button->DataSourceOfType();
            text += data.LabelText() + (data.CanBePressed() ? "; " : "-; ");
        }
        return text;
    }
    void Press(const char* row, size_t index) {
        // The click is sent even to a disabled button, so a test can show that such a press has no
        // effect.
        MustQ<StandardButtonRow>(Screen(), row).GetButtons().at(index)->Send(toolkit::ClickEvent());
        Test.Application.Run(2);
    }
    void Choose(const std::string& title) {
        for (InboxListItem* const row : Screen().All<InboxListItem>()) {
            if (MustQ<toolkit::Label>(*row, "title").Text() != title) continue;
            return row->Send(toolkit::ClickEvent());
        }
        // FAIL leaves only this helper, so the test goes on after it. It also needs a function
        // that returns void.
        FAIL() << "there is no " << title;
    }
    ScreenBase& Screen() { return *Screens->CurrentScreen(); }
};

TEST_F(InboxScreenTest, EachFilterShowsItsMailsAndActions) {
    Open();
    const auto choose = [this](int filter) {
        // Setting the highlight runs the menu's callback, and so SetFilter.
        MustQ<SideMenu>(Screen()).SetInitialHighlightIndex(filter);
        return Rows() + " | " + Buttons("list-actions");
    };
    EXPECT_EQ(choose(0), "ALL MAIL (3): Gift* News Prize | CLAIM & READ ALL; DELETE READ-; ");
    EXPECT_EQ(choose(1), "NOTICES (1): News | READ ALL; DELETE READ-; ");
    EXPECT_EQ(choose(2), "REWARDS (2): Gift* Prize | CLAIM ALL; DELETE READ-; ");

    // Gift and News are now read. Under Notices nothing is unread any more, which disables READ
    // ALL, while News can be deleted.
    inbox.SetReadBulletins({inbox.Bulletins()[0]->ID(), inbox.Bulletins()[1]->ID()}).Get();
    EXPECT_EQ(choose(1), "NOTICES (0): News~ | READ ALL-; DELETE READ; ");
    // With Gift claimed, CLAIM ALL has no work left, and DELETE READ has Gift. The 1 in the
    // heading is the unread Prize.
    inbox.ClaimBulletins({inbox.Bulletins()[0]->ID()}).Get();
    Settle();
    EXPECT_EQ(choose(2), "REWARDS (1): Gift~ Prize | CLAIM ALL-; DELETE READ; ");
}

TEST_F(InboxScreenTest, SendsEachRequestOnceForTheSelectedMails) {
    std::string asked;
    std::vector<UICommand> commands;
    // Writes down each bulletin message as a word and the mails it names, in the inbox's order,
    // such as "read Gift; ". One that neither claims nor deletes is taken as "read". The commands
    // are kept so that the test can answer them later.
    const auto listening = GameUIManager::OnUIMessage().Subscribe([&](const UICommand& command) {
        const auto* const message =
            dynamic_cast<const AbstractBulletinMessage*>(command.Message.get());
        if (!message) return;
        asked += dynamic_cast<const TrovClaimBulletinMessage*>(message)    ? "claim"
                 : dynamic_cast<const TrovDeleteBulletinMessage*>(message) ? "delete"
                                                                           : "read";
        for (const auto& mail : inbox.Bulletins()) {
            const bool isMeant = std::ranges::count(message->BulletinIDs, mail->ID()) > 0;
            if (isMeant) asked += " " + mail->SubtemplateID();
        }
        asked += "; ";
        commands.push_back(command);
    });
    const auto took = [&] { return std::exchange(asked, {}); };

    Open();
    Press("list-actions", 0);
    // The first press sent two messages and left two questions open. This one finds the button
    // resting and adds nothing to the record.
    Press("list-actions", 0);
    EXPECT_EQ(took(), "read Gift News Prize; claim Gift; ");
    EXPECT_EQ(Buttons("list-actions"), "CLAIM & READ ALL-; DELETE READ-; ") << "no answer yet";
    // Errors count as answers too, and bring the count back to zero. The mails haven't changed, so
    // the same button has work again.
    for (const UICommand& command : commands) command.OnError(*command.Message, nullptr);
    EXPECT_EQ(Buttons("list-actions"), "CLAIM & READ ALL; DELETE READ-; ") << "it can try again";

    Choose("Gift");
    EXPECT_EQ(took(), "read Gift; ");
    // CLAIM can be pressed although the read message has no answer: the screen doesn't count that
    // one as a question.
    EXPECT_EQ(Buttons("content-actions"), "CLAIM; ");
    Press("content-actions", 0);
    EXPECT_EQ(took(), "claim Gift; ");
    inbox.ClaimBulletins({inbox.Bulletins()[0]->ID()}).Get();
    inbox.SetReadBulletins({inbox.Bulletins()[1]->ID()}).Get();
    Settle();
    // The claimed mail has DELETE in place of CLAIM, but the button rests because the claim
    // message is still unanswered.
    EXPECT_EQ(Buttons("content-actions"), "DELETE-; ");
    commands.back().OnComplete(*commands.back().Message);
    // Gift is read and claimed, and News is read and never had rewards. Prize is unread and stays
    // out.
    Press("list-actions", 1);
    EXPECT_EQ(took(), "delete Gift News; ") << "also what had no rewards";
}

TEST_F(InboxScreenTest, TheOpenMailStaysOpenWhenTheListChanges) {
    // The screen sends one such message each time it opens a mail, so this counts the openings.
    int opened = 0;
    const auto listening = GameUIManager::OnUIMessage<TrovMarkAsReadBulletinMessage>().Subscribe(
        [&](const TrovMarkAsReadBulletinMessage&) { ++opened; });
    Open("about News");
    EXPECT_EQ(Rows(), "ALL MAIL (3): Gift* News< Prize");
    Put("Late", "type: 'reward'");
    client.LoadAssets();
    Send("Late");
    // Index 2 is Prize, as Late was added behind it. The list is rebuilt with other mails, but
    // News is still the same object and isn't reported again.
    inbox.DeleteBulletins({inbox.Bulletins()[2]->ID()}).Get();
    EXPECT_EQ(Rows(), "ALL MAIL (3): Gift* News< Late");
    EXPECT_EQ(opened, 1) << "an update must not reopen the mail and scroll to its top";
    // Logging in again replaces the mail objects. News is found by its ID, stays selected and gets
    // its buttons anew.
    inbox.OnLogin().Get();
    EXPECT_EQ(Rows(), "ALL MAIL (3): Gift* News< Late");
    EXPECT_EQ(Buttons("content-actions"), "DELETE; ");
    // News doesn't pass the Rewards filter, so the selection becomes null, its buttons go and the
    // empty state appears.
    MustQ<SideMenu>(Screen()).SetInitialHighlightIndex(2);
    EXPECT_EQ(Rows(), "REWARDS (2): Gift* Late");
    EXPECT_EQ(Buttons("content-actions"), "");
    EXPECT_EQ(MustQ<FetchedContent>(Screen()).State(), ContentState::Empty);
}

TEST_F(InboxScreenTest, TheOpenMailFollowsItsConfig) {
    Open("about Gift");
    const auto seen = [this] {
        Settle();
        Test.Application.Run(3);
        std::string text;
        for (auto* const amount : Screen().All<toolkit::Label>("label-amount")) {
            text += amount->Text() + " ";
        }
        return text + Buttons("content-actions");
    };
    EXPECT_EQ(seen(), "+5 CLAIM; ");
    const std::pair<const char*, const char*> changes[] = {
        {"rewards {entries {type: 'rss' i_d: 'coin' quantity: '7'}}", "+7 CLAIM; "},
        {"call_to_action {url: 'game://play'}", "DELETE; GO; "},
        {"call_to_action {url: 'game://play' text: 'FIGHT'}", "DELETE; FIGHT; "}};
    // Each config replaces the one before. The second has no rewards, so the amount disappears,
    // and DELETE and the link's button take the place of CLAIM. GO is the label for a link without
    // a text.
    for (const auto& [config, expected] : changes) {
        Put("Gift", "type: 'notice'", config);
        client.LoadAssets();
        EXPECT_EQ(seen(), expected);
    }
}

TEST_F(InboxScreenTest, OffersPendingChoicesFromMails) {
    using Connector = std::remove_cvref_t<decltype(RootSelectors::BrokerageChoicesConnector)>;
    using Choice = Connector::BrokerageChoice;
    std::string offered;
    const auto listening = GameUIManager::OnUIMessage<TrovTransactionLedgerMessage>().Subscribe(
        [&](const TrovTransactionLedgerMessage& message) {
            for (const auto& line : message.Transaction->TransactionEntries()) {
                const auto& extra = line->Line().extra().fields();
                const auto choice = economy::TryAsChoiceEntry(*line);
                offered += extra.at("choiceID").string_value() + " " +
                           choice->Choices->BrokerageEntries().at(0)->ID() + " x" +
                           std::to_string(choice->NumPicks) + ";";
            }
        });
    Connector::AddAll choices;
    for (const char* const place : {"bulletin", "mission", ""}) {
        choices.Entities.push_back(std::make_shared<const Choice>(platform::Parse<Choice>(
            std::string("choice_i_d: 'at ") + place + "' trigger_location: '" + place +
            "' num_picks: 1 from {entries {type: 'rss' i_d: 'coin' quantity: '1'}}")));
    }
    // Must come before Open, since the screen reads the pending choices only once, in OnInit.
    GameUIManager::Instance().Store.Dispatch(choices);
    Open();
    EXPECT_EQ(offered, "at bulletin coin x1;");
}

TEST_F(InboxScreenTest, AMailShowsAllItsParts) {
    // Without a manager, IsUrlExternal is false for every link. With this one, both the scheme
    // "game" and the host "game" lead into the game, and the other host leads out of it.
    engagement::LinkRoutingManager::Initialize("game", {}, {}, [](auto... args) {
        return std::make_shared<engagement::LinkRoutingManager>(std::move(args)...);
    });
    const struct {
        const char* Link;
        const char* Expected;
    } cases[] = {
        {"", "Plain|Text|| DELETE; "},
        {"call_to_action {url: 'game://play'}", "Plain|Text|| DELETE; GO; "},
        {"call_to_action {url: 'game://play' text: 'FIGHT'}", "Plain|Text|| DELETE; FIGHT; "},
        {"call_to_action {url: 'https://example.com/a'}", "Plain|Text|<u>link</u>| DELETE; "},
        {"call_to_action {url: 'https://game/play'}", "Plain|Text|| DELETE; GO; "},
    };
    Open();
    for (const auto& [link, expected] : cases) {
        Put<SimpleBulletinTemplate>("Plain", "body_localized {translated: 'Text'}", link);
        client.LoadAssets();
        Send("Plain");
        Test.Application.Run(3);
        Choose("Plain");
        Test.Application.Run(3);
        std::string seen;
        for (toolkit::TextElement* const text :
             {Screen().Q("content")->Q<toolkit::TextElement>("title"),
              Screen().Q("content")->Q<toolkit::TextElement>("body"),
              Screen().Q("content")->Q<toolkit::TextElement>("link")}) {
            // The link button is given a text even when it is hidden, so a text counts only if its
            // element is displayed.
            const bool isShown = text->ResolvedStyle().Display == toolkit::Display::Flex;
            seen += (isShown ? text->Text() : "") + "|";
        }
        EXPECT_EQ(seen + " " + Buttons("content-actions"), expected) << link;
        // Removes the mail just sent, so that Choose can't find it in the next case, where the
        // title is the same.
        inbox.DeleteBulletins({inbox.Bulletins().back()->ID()}).Get();
    }
    // The manager is shared by the whole process. Left in place, it could change what
    // IsUrlExternal says in later tests.
    engagement::LinkRoutingManager::Instance().Dispose();
}

}  // namespace
}  // namespace ui
