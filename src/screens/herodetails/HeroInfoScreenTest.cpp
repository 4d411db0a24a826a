/*
 * Drives the hero screens as a player would, with touches, taps and passing time, against heroes
 * and items that come from a local server. A test takes a hero from Own, or from MakeHero when it
 * wants to set the hero's values itself, then shows a screen with its data and lets time pass with
 * Run before it reads labels or the current screen. The fixture's `player` is empty until Begin
 * has run, so Begin comes before the first use of it; for the pictures, Look calls Begin. Several
 * waits are chosen to fall between the steps of LevelUpScreen's celebration, so a change to those
 * times needs a change here too.
 */
#include "engine/audio/AudioManager.h"
#include "engine/device/Log.h"
#include "screens/herodetails/HeroDetailsPage.h"
#include "screens/herodetails/HeroInfoDataBuilder.h"
#include "screens/herodetails/HeroInspectScreen.h"
#include "screens/herodetails/HeroScreensTesting.h"
#include "screens/herodetails/RankUpScreen.h"
#include "toolkit/controls/Label.h"
#include "toolkit/core/Panel.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "ui/core/messages/HeroMessages.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/HeroTesting.h"
#include "ui/widgets/heroes/Requirements.h"
#include "ui/widgets/texts/RichTextElement.h"

namespace ui {
namespace {

using heroes::ICharacterPtr;

// Runs one swipe per case, each from a fresh screen that starts at "aska", the first of three
// heroes. A swipe counts if it is long and level enough and the model isn't still loading; a
// cancelled load doesn't hold the player back.
TEST_F(HeroScreens, ASwipeShowsTheNextHeroOnceThisOneIsLoaded) {
    std::vector<ICharacterPtr> heroes;
    for (const char* const id : {"aska", "borin", "torv"}) heroes.push_back(Own(id));
    Begin();
    using enum HeroModelStatus;
    const struct {
        HeroModelStatus Status;
        // The first case goes from 0.6 to 0.4 of the width, which is 0.2 to the left, and leads to
        // the next hero. The third covers only 0.1, and the fourth goes 0.2 across but 0.7 down,
        // so both stay.
        toolkit::Vector2 From, To;  // as fractions of the screen's size
        // The template ID expected after the swipe; "aska" means that the swipe had no effect.
        const char* Shown;
    } cases[] = {{Staged, {0.6f, 0.5f}, {0.4f, 0.5f}, "borin"},
                 {Staged, {0.4f, 0.5f}, {0.6f, 0.5f}, "torv"},  // wraps around
                 {Staged, {0.6f, 0.5f}, {0.5f, 0.5f}, "aska"},  // too short
                 {Staged, {0.6f, 0.2f}, {0.4f, 0.9f}, "aska"},  // too steep
                 {Loading, {0.6f, 0.5f}, {0.4f, 0.5f}, "aska"},
                 {Cancelled, {0.6f, 0.5f}, {0.4f, 0.5f}, "borin"}};
    int request = 0;
    for (const auto& [status, from, to, shown] : cases) {
        SCOPED_TRACE(++request);
        // Built anew for each case, because a swipe in the case before may have moved on to
        // another hero.
        const auto data = HeroInfoDataBuilder::BuildHeroDetails(heroes.front(), heroes);
        data->IgnoreDuplicates = false;
        data->ChoosePage("bio");
        auto& screen = player->Show<HeroInfoScreen>(data);
        // The request number grows with each case, so the dispatched state differs from the last
        // one even when the status is the same. The short run after it lets the screen take in the
        // status before the finger goes down.
        GameUIManager::Instance().Store.Dispatch(SetHeroModelStatus({"Aska_FE", status, request}));
        player->Run(0.1f);
        using enum toolkit::PointerInput::Kind;
        const toolkit::Rect all = screen.WorldBound();
        // The fractions are scaled by the size only and the screen's own position isn't added,
        // which works because the screen begins at the panel's origin.
        for (const auto& [what, at] : {std::pair(Down, from), {Move, to}, {Up, to}}) {
            player->Test.Touch(*screen.GetPanel(), what, {at.x * all.width, at.y * all.height});
        }
        player->Run(1);
        // Asks for the current screen's data again instead of using `data`, since a swipe may have
        // put other data on display.
        const auto now = std::dynamic_pointer_cast<HeroInfoScreenData>(
            player->Screens->CurrentScreen()->GetData());
        EXPECT_EQ(now->Hero->TemplateID(), shown);
        // A swipe changes the hero but not the page, so "bio" must still be chosen, also where the
        // hero stays the same.
        EXPECT_EQ(now->Pages[now->PageIndex].Name, "bio");
    }
}

// The finger goes down and up within the same button, which would be a press if the movement
// between didn't count as a swipe.
TEST_F(HeroScreens, ASwipeDoesntPressTheButtonUnderTheFinger) {
    const std::vector<ICharacterPtr> heroes = {Own("aska"), Own("borin")};
    Begin();
    auto& screen =
        player->Show<HeroInfoScreen>(HeroInfoDataBuilder::BuildHeroDetails(heroes[0], heroes));
    const toolkit::Rect button =
        MustQ(screen, "hero-details-overview__level-up-button").WorldBound();
    // Both ends lie 5 units inside the button's edges, so the swipe is as long as the button
    // allows without leaving it.
    const toolkit::Vector2 left = {button.x + 5, button.Center().y},
                           right = {button.x + button.width - 5, button.Center().y};
    using enum toolkit::PointerInput::Kind;
    for (const auto& [what, at] : {std::pair(Down, right), {Move, left}, {Up, left}}) {
        player->Test.Touch(*screen.GetPanel(), what, at);
    }
    player->Run(2);
    // The cast gives null when the current screen has another type of data, which is how a pressed
    // button would show up here.
    const auto now =
        std::dynamic_pointer_cast<HeroInfoScreenData>(player->Screens->CurrentScreen()->GetData());
    ASSERT_TRUE(now) << "the button has opened another screen";
    EXPECT_EQ(now->Hero->TemplateID(), "borin");
}

// A drag over the inspected hero must neither close the screen nor count as a click beside it.
// HeroInspectScreen::OnInit turns off closing by such clicks, and this test fails if that line
// goes.
TEST_F(HeroScreens, TurningTheInspectedHeroKeepsTheScreenOpen) {
    Begin();
    // Puts a hero on the stage first, because the inspect screen below gets no ID and so shows the
    // hero who is already there.
    player->Show<HeroInfoScreen>(HeroInfoDataBuilder::BuildHeroDetails(Own("aska"), {}));
    auto& screen = player->Show<HeroInspectScreen>(std::make_shared<HeroInspectScreenData>());
    player->Run(1);
    using enum toolkit::PointerInput::Kind;
    for (const auto& [what, at] : {std::pair(Down, toolkit::Vector2{300, 200}),
                                   {Move, toolkit::Vector2{500, 200}},
                                   {Up, toolkit::Vector2{500, 200}}}) {
        player->Test.Touch(*screen.GetPanel(), what, at);
    }
    player->Run(2);
    EXPECT_EQ(player->Screens->CurrentScreen()->Id(), "HeroInspectScreen");
}

// Finds out about the sound through the log: an audio manager without any sounds reports the name
// of one that it is asked to play.
TEST_F(HeroScreens, PlayASoundWhenTheyOpenToImproveAHero) {
    const ICharacterPtr torv = Own("torv");
    Begin();
    // Created for this test alone, so that the one report per sound hasn't been used up earlier.
    engine::AudioManager sounds(nullptr);  // logs each unknown sound once
    bool isHeard = false;
    // Listens before the screen is shown, since the sound is played as it opens. The `|=` keeps a
    // hit when later messages don't match.
    const auto log = engine::Log::Listen([&](const engine::Log::Message& message) {
        isHeard |= message.Text.find("UI_TeamSelect_Open") != std::string::npos;
    });
    player->Show<RankUpScreen>(std::make_shared<RankUpScreenData>(torv));
    EXPECT_TRUE(isHeard);
}

// Follows a selection through a refused and an accepted request. The test plays the server's part:
// it catches the message and later calls OnError or OnComplete itself.
TEST_F(HeroScreens, LevelingUpKeepsTheSelectedItemsUntilItSucceeds) {
    const ICharacterPtr torv = Own("torv");
    Give("itm", "cxp/small", 3);
    Give("rss", "currency/sc", 60);
    // The gifts arrive from the server some time later, and the expected texts below depend on
    // exactly these quantities.
    WaitFor(
        [&] { return ItemQuantity("cxp/small") == 3 && ResourceQuantity("currency/sc") == 60; });
    Begin();
    std::vector<UICommand> asked;
    // Keeps a copy of each level-up command unanswered, so that the request is still under way
    // when the second tap comes.
    const auto listening = GameUIManager::OnUIMessage().Subscribe([&](const UICommand& command) {
        if (dynamic_cast<const TrovHeroLevelUpMessage*>(command.Message.get())) {
            asked.push_back(command);
        }
    });
    auto& screen = player->Show<LevelUpScreen>(std::make_shared<LevelUpScreenData>(torv));
    const auto tap = [&](const char* part) {
        player->Tap(MustQ(screen, part));
        player->Run(0.5f);
    };
    // Sums up the screen in one line: items left, items chosen, the level to reach, and the
    // button's label, which starts with the cost. "1 2 3 50 | LEVEL UP" means 1 left, 2 chosen,
    // level 3, at a cost of 50.
    const auto look = [&] {
        const auto text = [&](const char* label) {
            return MustQ<toolkit::Label>(screen, label).Text() + " ";
        };
        const auto button =
            MustQFromInstance<StandardButton>(screen, "level-up-screen__level-up-button")
                .GetOrCreateData();
        return text("material-button__quantity-label") + text("selector__label") +
               text("next-level-label") + button->LabelText() +
               (button->CanBePressed() ? "" : " (off)");
    };
    // With nothing chosen the cost is 0, and the button is off.
    EXPECT_EQ(look(), "3 0 2 0 | LEVEL UP (off)");
    tap("selector-right-button");
    tap("selector-right-button");
    EXPECT_EQ(look(), "1 2 3 50 | LEVEL UP");
    // Each item costs 25, so three cost 75 while the player has 60. The selection is still
    // allowed, but the button goes off.
    tap("selector-right-button");
    EXPECT_EQ(look(), "0 3 4 75 | LEVEL UP (off)") << "that is more than the player can pay";
    // Back to two items for 50, the selection that both passes below start from.
    tap("selector-left-button");

    // The failure has to come first: it leaves the selection in place for the second pass, while a
    // success clears it.
    for (const bool isEaten : {false, true}) {
        // Without this, the second pass would also count the first one's request.
        asked.clear();
        tap("level-up-screen__level-up-button");
        tap("level-up-screen__level-up-button");
        ASSERT_EQ(asked.size(), 1) << "a double tap must pay only once";
        const auto& meal = dynamic_cast<const TrovHeroLevelUpMessage&>(*asked[0].Message);
        EXPECT_EQ(meal.ConsumedItems, (std::vector<Feeding::UseXPItem>{{"cxp/small", 2}}));
        if (isEaten) {
            asked[0].OnComplete(*asked[0].Message);
        } else {
            asked[0].OnError(*asked[0].Message, {});
        }
        player->Run(0.5f);
        // After the success the quantity is 3 again, not 1, because the test only reports success
        // and no items are taken from the inventory.
        EXPECT_EQ(look(), isEaten ? "3 0 2 0 | LEVEL UP (off)" : "1 2 3 50 | LEVEL UP");
    }
}

// At the level gate, the button to rank up takes the place of the one to level up. A second tap on
// the same spot must do nothing until the celebration has brought that button into view.
TEST_F(HeroScreens, ADoubleTapOnLevelUpDoesntLeadOnToTheNextRank) {
    Begin();
    const auto torv = MakeHero("torv");
    // Sets the level directly, with the gate at 10 and a next rank present, without which the
    // rank-up button would be disabled.
    const auto reach = [&](int level) {
        torv->Change([&](heroes::CharacterValues& now) {
            now.LevelXP.Level = level;
            now.LevelGate = 10;
            now.NextRank = std::make_shared<trov::assets::characters::common::Rank>();
        });
    };
    reach(9);
    // Lies below the level-up screen because the rank-up button clears the screens back to
    // "HeroInfoScreen" before it opens the next one.
    player->Show<HeroInfoScreen>(HeroInfoDataBuilder::BuildHeroDetails(torv));
    auto& screen = player->Show<LevelUpScreen>(std::make_shared<LevelUpScreenData>(torv));
    // Measured at level 9, while the button is still in place; at level 10 the celebration fades
    // and scales it.
    const toolkit::Vector2 button =
        MustQ(screen, "level-up-screen__level-up-button").WorldBound().Center();
    reach(10);
    // The first tap comes 0.1 seconds after level 10, long before the gate appears at 1.75. The
    // second comes after 0.1 + 1 + 3 = 4.1 seconds, when the gate is fully shown, and must open
    // the next screen.
    for (const auto& [seconds, shown] : {std::pair(0.1f, "LevelUpScreen"), {3, "RankUpScreen"}}) {
        player->Run(seconds);
        for (const auto what : {toolkit::PointerInput::Down, toolkit::PointerInput::Up}) {
            player->Test.Touch(*screen.GetPanel(), what, button);
        }
        player->Run(1);
        EXPECT_EQ(player->Screens->ActiveScreen(), shown);
    }
}

// The level has to change while the screen is open, as the hero's first values don't start a
// celebration.
TEST_F(HeroScreens, ACelebrationShowsTheOldLevelBeforeTheNewOne) {
    Begin();
    const auto torv = MakeHero("torv");
    const auto reach = [&](int level) {
        torv->Change([&](heroes::CharacterValues& now) { now.LevelXP.Level = level; });
    };
    reach(3);
    auto& screen = player->Show<LevelUpScreen>(std::make_shared<LevelUpScreenData>(torv));
    reach(4);
    // The label changes 1.3 seconds into the celebration, so it still shows level 3 after one
    // second and level 4 after two.
    for (const char* const shown : {"LEVEL 3", "LEVEL 4"}) {
        player->Run(1);
        EXPECT_EQ(MustQ<toolkit::Label>(screen, "level-up__sequence__level-label").Text(), shown);
    }
    // The parts that it has replaced stay hidden if the player leaves now.
    screen.Hide();
    // Long enough for the way out to begin, but too short for a part that wrongly fades from full
    // opacity to reach 0.
    player->Run(0.05f);
    EXPECT_EQ(MustQ(screen, "level-up__hero-level").ResolvedStyle().Opacity, 0);
}

// Joins the labels that make up the tooltip's description. It searches from the panel's root,
// because the tooltip isn't inside the screen, and adds no spaces of its own.
std::string TooltipText(TestScreens& player) {
    std::string text;
    for (const auto* const word :
         MustQ<RichTextElement>(player.Screens->Root()->GetPanel()->Root(), "description")
             .All<toolkit::Label>()) {
        text += word->Text();
    }
    return text;
}

TEST_F(HeroScreens, ARankRequirementTellsWhereItComesFromAndHasATooltip) {
    Begin();
    auto& screen = player->Show<RankUpScreen>(std::make_shared<RankUpScreenData>(Own("torv")));
    // The requirements are fetched after the screen opens. The condition itself runs the player,
    // since the screen needs frames to show the answer, and uses Q, which gives null until then.
    WaitFor([&] {
        player->Run(0.1f);
        return screen.Q<ItemRequirement>() != nullptr;
    });
    EXPECT_EQ(MustQ<toolkit::Label>(screen, "", "need__source").Text(), "Missions");
    const auto& need = MustQ<ItemRequirement>(screen);
    // There is no Up, since the tooltip is read while the finger is still down.
    player->Test.Touch(*screen.GetPanel(), toolkit::PointerInput::Down, need.WorldBound().Center());
    player->Run(0.1f);
    EXPECT_EQ(TooltipText(*player), "Gives a Legend 250 XP");
}

// Only the rank changes between the two readings while the level stays at 10, so the tooltip must
// follow the next rank and not just the level.
TEST_F(HeroScreens, TheLevelsTooltipExplainsTheNextRank) {
    Begin();
    const auto torv = MakeHero("torv");
    // Sets up a hero at `rank` with the rank after it. For rank 1 the gate is 10 and the next rank
    // is 2 with a gate of 20; for rank 2 they are 20, 3 and 30.
    const auto reach = [&](int rank) {
        const auto next = std::make_shared<trov::assets::characters::common::Rank>();
        next->set_rank(rank + 1);
        next->set_level_gate(10 * (rank + 1));
        torv->Change([&](heroes::CharacterValues& now) {
            now.LevelXP.Level = 10;
            now.LevelGate = 10 * rank;
            now.Rank = rank;
            now.NextRank = next;
        });
        player->Run(0.1f);
    };
    reach(1);
    auto& screen = player->Show<LevelUpScreen>(std::make_shared<LevelUpScreenData>(torv));
    const auto explanation = [&] {
        player->Tap(MustQ(screen, "level-up__hero-level"));
        const std::string text = TooltipText(*player);
        // Closes the tooltip again, so that the next tap opens a new one instead of meeting the
        // old.
        player->Tap(screen);
        return text;
    };
    EXPECT_EQ(explanation(), "Rank 2 requirements to increase level cap to 20");
    reach(2);
    EXPECT_EQ(explanation(), "Rank 3 requirements to increase level cap to 30");
}

// Opens each page for a hero whose template has nothing but an ID, both as an owned kind of view
// and as a preview. Missing fields may leave a page bare, but mustn't cause a warning or an error.
TEST_F(HeroScreens, OpenForAHeroWithIncompleteConfig) {
    Begin();
    std::string complaints;
    const auto listening = engine::Log::Listen([&](const engine::Log::Message& message) {
        if (message.Type != engine::LogType::Information) complaints += message.Text + "\n";
    });
    client.Assets.Put("characters", "nobody",
                      platform::Parse<heroes::CharactersManager::Template>("i_d: 'nobody'"));
    // The new template has to be loaded before MakeHero can use it.
    client.LoadAssets();
    const ICharacterPtr nobody = MakeHero("nobody");
    for (const auto& data : {HeroInfoDataBuilder::BuildHeroDetails(nobody),
                             HeroInfoDataBuilder::BuildPreview(nobody, {}, {})}) {
        EXPECT_GE(data->Pages.size(), 4);
        for (const SideMenuItemData& page : data->Pages) {
            // Drops what was logged before, also while the assets were loading, so that a
            // complaint is blamed on the page that caused it.
            complaints.clear();
            data->ChoosePage(page.Name);
            data->IgnoreDuplicates = false;
            auto& screen = player->Show<HeroInfoScreen>(data);
            EXPECT_TRUE(screen.Q<SideMenuContent>()) << page.Name;
            EXPECT_EQ(complaints, "") << page.Name;
        }
    }
}

// Compares each screen with its reference picture. The functions in the table run once per screen
// shape, each time with a new `player`, so they build their data and look up their elements anew.
TEST_F(HeroScreens, MatchTheirPictures) {
    const ICharacterPtr borin = Own("borin");
    Give("itm", "cxp/small", 12);
    Give("itm", "cxp/medium", 2);
    Give("rss", "currency/sc", 500);
    WaitFor(
        [&] { return ItemQuantity("cxp/medium") == 2 && ResourceQuantity("currency/sc") == 500; });
    // ChoosePage sets PageIndex from the name, and the page at that index then becomes the only
    // one of a second set of data.
    const auto page = [&](const std::shared_ptr<HeroInfoScreenData>& all, const char* name) {
        all->ChoosePage(name);
        // Show the page alone, so that new pages in the menu don't change the picture.
        const auto data =
            std::make_shared<HeroInfoScreenData>(borin, std::vector{all->Pages.at(all->PageIndex)});
        player->Show<HeroInfoScreen>(data);
    };
    const std::pair<const char*, std::function<void()>> screens[] = {
        {"Abilities", [&] { page(HeroInfoDataBuilder::BuildHeroDetails(borin), "abilities"); }},
        {"Preview", [&] { page(HeroInfoDataBuilder::BuildPreview(borin, {}, {}), "overview"); }},
        {"Pages",
         [&] {
             // Uses the name of the document as the label too, so the menu needs no translated
             // text.
             const auto entry = [&](const char* document) {
                 return SideMenuItemData{
                     .Label = document,
                     .Content = document,
                     .ContentContext = std::make_shared<HeroDetailsPageContent>(borin)};
             };
             player->Show<HeroInfoScreen>(std::make_shared<HeroInfoScreenData>(
                 borin, std::vector{entry("LevelUp"), entry("RankUp")}));
             player->Tap(MustQ(*player->Screens->Root(), "selector-right-button"));
         }},
        {"LevelUp",
         [&] {
             auto& screen = player->Show<LevelUpScreen>(std::make_shared<LevelUpScreenData>(borin));
             // Chooses one item, so that the picture includes a gain and a cost.
             player->Tap(MustQ(screen, "selector-right-button"));
         }},
        {"RankUp", [&] { player->Show<RankUpScreen>(std::make_shared<RankUpScreenData>(borin)); }}};
    // An EXPECT rather than an ASSERT, so that one differing picture doesn't keep the others from
    // being compared.
    for (const auto& [name, show] : screens) EXPECT_TRUE(Look(name, show));
}

}  // namespace
}  // namespace ui
