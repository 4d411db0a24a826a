/*
 * Checks the special move widgets and the oversurge label by giving them data and reading back
 * what a player would see: image keys, texts, style classes and tooltips. Small lambdas or `Shown`
 * turn that state into one string, so a single comparison covers several elements. The tests that
 * wait for bindings or animations advance the test clock themselves before they read.
 * `EquippedSpecialMoves` has its own fixture because it needs a logged-in player whose heroes are
 * loaded.
 */
#include "heroes/roster/CharactersManager.h"
#include "platform/testing/Parse.h"
#include "toolkit/controls/Label.h"
#include "trov/services/characters/game/v1/characters.pb.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"
#include "ui/widgets/heroes/OversurgeLabel.h"
#include "ui/widgets/specialmoves/SpecialMoveButton.h"
#include "ui/widgets/specialmoves/SpecialMoveCards.h"
#include "ui/widgets/specialmoves/SpecialMoveTesting.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {
namespace {

class SpecialMoveWidgets : public WidgetTest {
protected:
    /// Returns the image key, the cost and the level.
    static std::string Shown(toolkit::Element& widget) {
        return widget.Q<TrovImage>("special-move__icon")->ImageKey() + " " +
               std::to_string(widget.Q<CostBadge>()->Cost()) + " " +
               widget.Q<toolkit::Label>("special-move__level-label")->Text();
    }
};

TEST_F(SpecialMoveWidgets, AButtonShowsItsLatestData) {
    auto& button = Show<SpecialMoveButton>();
    // The last two arguments are the level and the cost, in that order, while `Shown` puts the
    // cost first: 4 and 3 read as "3 LVL 4".
    const auto gear = MakeMove("Cyclone", "icon-special-cyclone", 4, 3);
    button.SetData(gear);
    EXPECT_EQ(Shown(button), "icon-special-cyclone 3 LVL 4");
    button.SetBind("aska_base_portrait", Rarity::T5);
    EXPECT_TRUE(button.HasClass("special-move--show-bind"));
    // The new move comes without a bind, so the class that `SetBind` added has to go. A button
    // that is reused must not keep the portrait of its previous move.
    button.SetData(MakeHeroWithMoves({{"undertow", 2}})->GetSpecialMove("undertow"));
    EXPECT_EQ(Shown(button), "icon-special-undertow 2 LVL 2");
    EXPECT_FALSE(button.HasClass("special-move--show-bind"));
    // The button gets no new data here; it has to show the same move after it returns.
    LeaveAndComeBack();
    EXPECT_EQ(Shown(button), "icon-special-undertow 2 LVL 2");
    button.SetData(MakeMove("Cyclone", "icon-special-cyclone", 5, 1));
    EXPECT_EQ(Shown(button), "icon-special-cyclone 1 LVL 5");
    EXPECT_TRUE(button.HasClass("special-move--max-level"));
}

/// The player owns Aska, with the id "a", and Borin, with the id "b".
class EquippedSpecialMoves : public HeroCatalogTest {
protected:
    // The handler has to be registered before the login steps below, since the manager's `OnLogin`
    // loads the heroes through it. Waiting for that task means that each test starts with both
    // heroes known.
    EquippedSpecialMoves() {
        using namespace trov::services::characters::game::v1;
        client.Server.Handle<GetCharactersRequest, GetCharactersResponse>(
            "trov.services.characters.game.v1.CharactersService", "GetCharacters",
            [](const auto&, localserver::Call&) {
                return platform::Parse<GetCharactersResponse>(
                    "characters {i_d: 'a' template_i_d: 'aska'}"
                    "characters {i_d: 'b' template_i_d: 'borin'}");
            });
        Login();
        client.Get<heroes::CharactersManager>().OnLogin().Get();
    }
};

// A binding is a template id such as "borin", while the wearer is a character id such as "a",
// which has to be resolved to "aska". For a worn move the binding wins, and a binding to an
// unknown hero falls back to the wearer. A move that nobody wears shows no hero, even if it is
// bound.
TEST_F(EquippedSpecialMoves, ShowTheHeroTheyAreBoundToOrEquippedBy) {
    TestInterface test;
    const auto document = test.Interface.Documents().Layout("SpecialMoveElement")->Instantiate();
    auto& move = *document->Q<SpecialMoveElement>();
    const struct {
        const char *Wearer, *BoundTo, *Hero;
    } cases[] = {
        {"", "borin", ""}, {"a", "", "aska"}, {"a", "borin", "borin"}, {"a", "nobody", "aska"}};
    // One element goes through the cases in turn, so each case also checks that nothing is left of
    // the one before. The portrait of "aska", for example, has to give way to that of "borin".
    for (const auto& [wearer, boundTo, hero] : cases) {
        heroes::GearWithState::Values values;
        values.Equip.EquipId = wearer;
        values.Binding.Tag = boundTo;
        move.SetData(std::make_shared<const heroes::GearWithState>(
                         "move", std::make_shared<const decltype(values)>(values)),
                     true);
        // `*hero` is the first character, which is 0 for an empty string, so the class is expected
        // just in the cases that name a hero.
        EXPECT_EQ(move.HasClass("special-move--show-bind"), *hero != 0);
        if (*hero) {
            EXPECT_EQ(move.Q<SpecialMoveBind>()->Q<TrovImage>()->ImageKey(),
                      std::string(hero) + "_base_portrait");
        }
    }
}

TEST_F(SpecialMoveWidgets, ACardFollowsItsDataAndIsLockedWithoutAMove) {
    auto& card = Show<SpecialMoveCard>();
    const auto hero = MakeHeroWithMoves({});
    const auto data = std::make_shared<SpecialMoveCardData>();
    data->HideWhenEmpty = true;
    card.SetDataSource(data);
    // Runs one frame first, so that changes to the data reach the card's classes. "locked " keeps
    // its trailing space when the card isn't hidden, which is why one expectation below ends with
    // a space.
    const auto look = [&] {
        Test.Application.Run(1);
        return std::string(card.HasClass("special-move-card--locked") ? "locked " : "") +
               (card.HasClass("hidden") ? "hidden" : "");
    };
    EXPECT_EQ(look(), "locked hidden");
    // `HideWhenEmpty` hides a card without any move. A card bound to a move that the hero doesn't
    // have yet stays visible, but locked.
    data->BindToCharacterSpecialMove(hero, "undertow");
    EXPECT_EQ(look(), "locked ");
    // The card's data isn't touched here: the change of the hero alone has to unlock the card.
    hero->Change([](heroes::CharacterValues& now) { now.SpecialMoves = {{"undertow", 1}}; });
    EXPECT_EQ(look(), "");
    EXPECT_EQ(Shown(card), "icon-special-undertow 2 LVL 1");
    data->SetSpecialMove(nullptr);
    EXPECT_EQ(look(), "locked hidden");
}

TEST_F(SpecialMoveWidgets, ACardShowsWhetherItsMoveIsInTheOtherSlot) {
    auto& card = Show<SpecialMoveCard>();
    const auto data = std::make_shared<SpecialMoveCardData>();
    card.SetDataSource(data);
    Test.RunSeconds(0.1f);
    const auto look = [&] {
        std::string all = card.HasClass("special-move-card--pop-locked") ? "flash " : "";
        return all + (Panel.Root().Q<TrovBasicTooltip>() ? "tooltip" : "");
    };
    // Counted from this call, the flash is still on after 0.2 seconds and gone after 0.5, although
    // the second call falls in between.
    data->SetIsPopLocked(true);
    Test.RunSeconds(0.2f);
    EXPECT_EQ(look(), "flash tooltip");
    data->SetIsPopLocked(true);
    Test.RunSeconds(0.3f);
    EXPECT_EQ(look(), "tooltip");
    // The value is already true, yet setting it again has to flash at once, as no time passes
    // before the check. The tooltip is still there 1.3 seconds after this call and gone after 2.3.
    data->SetIsPopLocked(true);
    EXPECT_EQ(look(), "flash tooltip");
    Test.RunSeconds(1.3f);
    EXPECT_EQ(look(), "tooltip");
    Test.RunSeconds(1);
    EXPECT_EQ(look(), "");
}

TEST_F(SpecialMoveWidgets, AnEmptySlotAsksForAMove) {
    auto& slot = Show<SpecialMoveSlot>();
    const auto data = std::make_shared<SpecialMoveSlotData>();
    int selected = 0;
    data->OnSelected = [&] { ++selected; };
    slot.SetDataSource(data);
    Test.RunSeconds(0.1f);
    auto& button = *slot.Q<SpecialMoveButton>();
    EXPECT_TRUE(button.HasClass("special-move-button--add"));
    Tap(button);
    EXPECT_EQ(selected, 1);
    // A hero without moves still returns an object for the id, and that is enough for the slot to
    // count as filled. No frame runs before the check, so the class has to change immediately.
    data->SetSpecialMove(MakeHeroWithMoves({})->GetSpecialMove("undertow"));
    EXPECT_FALSE(button.HasClass("special-move-button--add"));
}

TEST_F(SpecialMoveWidgets, AGridReportsTheSelectedMove) {
    auto& grid = Show<SpecialMoveGrid>();
    const auto data = std::make_shared<SpecialMoveGridData>();
    SpecialMoveCards cards;
    for (const char* const move : {"rising-tide", "undertow"}) {
        cards.push_back(std::make_shared<SpecialMoveCardData>());
        cards.back()->SetSpecialMove(MakeHeroWithMoves({})->GetSpecialMove(move));
    }
    std::string chosen;
    // The index counts from 0 in the order of `cards`, so a tap on the second card gives "1
    // undertow".
    data->OnSpecialMoveSelected = [&](int index, const SpecialMovePtr& move) {
        chosen = std::to_string(index) + " " + move->SpecialMoveId();
    };
    data->SetSpecialMoves(cards);
    grid.SetDataSource(data);
    Test.RunSeconds(0.2f);
    const auto shown = grid.All<SpecialMoveCard>();
    // The grid may hold more cards than it was given moves, so this is a lower bound. As an
    // `ASSERT`, it ends the test before `shown[1]` could be out of range.
    ASSERT_GE(shown.size(), 2u);
    Tap(*shown[1]);
    EXPECT_EQ(chosen, "1 undertow");
}

TEST_F(SpecialMoveWidgets, AnOversurgeLabelShowsALevelAChangeOrTheMaximum) {
    auto& label = Show<OversurgeLabel>();
    // Joins the visible parts from left to right. The arrow isn't a label and is written as ">",
    // so a change from 2 to 3 reads "2>3".
    const auto text = [&] {
        std::string all;
        for (const char* const part : {"level-1", "arrow", "level-2"}) {
            toolkit::Element& one = *label.Q(part);
            if (one.ResolvedStyle().Display == toolkit::Display::None) continue;
            const auto* const words = dynamic_cast<toolkit::Label*>(&one);
            all += words ? words->Text() : ">";
        }
        return all;
    };
    const struct {
        const char *Now, *Next;
        bool IsMax;
        const char* Text;
    } cases[] = {{"2", "3", false, "2>3"},
                 {"5", "", false, "5"},
                 {"5", "", true, "MAX"},
                 {"5", "5", true, "MAX"}};
    // The maximum hides the levels whether or not there is a next one. All cases share one label,
    // and the frame after each `SetData` updates the resolved styles that `text` reads.
    for (const auto& [now, next, isMax, expected] : cases) {
        label.SetIsMax(isMax);
        label.SetData(now, next);
        Test.Application.Run(1);
        EXPECT_EQ(text(), expected);
    }
}

}  // namespace
}  // namespace ui
