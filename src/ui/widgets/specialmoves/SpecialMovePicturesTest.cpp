/*
 * Compares pictures of the special move widgets with the expected ones. One test fills a single
 * document with the moves of a hero, the moves that the player owns as gears, and oversurge
 * labels. The other shows previews of moves that the hero doesn't own. The helpers find their
 * places by element name or type, so those have to exist in the documents, and they vary the data
 * to bring many states into one picture.
 */
#include "ui/foundation/elements/LocalizedLabel.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/heroes/OversurgeLabel.h"
#include "ui/widgets/specialmoves/SpecialMoveButton.h"
#include "ui/widgets/specialmoves/SpecialMoveCards.h"
#include "ui/widgets/specialmoves/SpecialMoveDetails.h"
#include "ui/widgets/specialmoves/SpecialMoveTesting.h"

namespace ui {
namespace {

// `Data` needs a default constructor and `SetSpecialMove`, which the cards, slots, items and
// details here all have.
template <class Data>
std::shared_ptr<Data> MakeData(const heroes::ICharacterPtr& hero, const char* move) {
    auto data = std::make_shared<Data>();
    data->SetSpecialMove(hero->GetSpecialMove(move));
    return data;
}

void ShowOnesOfAHero(toolkit::Element& all) {
    // "undertow" isn't listed and so has level 0. One hero thus provides both an owned and a
    // locked move.
    const auto hero = MakeHeroWithMoves({{"rising-tide", 3}});
    const auto slot = MakeData<SpecialMoveSlotData>(hero, "rising-tide");
    slot->SetIsSelected(true);
    all.Q("slot-1")->Q<SpecialMoveSlot>()->SetDataSource(slot);
    // Data without a move shows how an empty slot looks.
    all.Q("slot-2")->Q<SpecialMoveSlot>()->SetDataSource(std::make_shared<SpecialMoveSlotData>());

    const auto grid = std::make_shared<SpecialMoveGridData>();
    grid->SetSpecialMoves({MakeData<SpecialMoveCardData>(hero, "rising-tide"),
                           MakeData<SpecialMoveCardData>(hero, "undertow")});
    // The grid holds shared pointers, so changing the cards here changes what it shows.
    for (const auto& card : grid->SpecialMoves()) card->SetSize(SpecialMoveSize::Small);
    grid->SpecialMoves().front()->SetIsEquipped(true);
    all.Q<SpecialMoveGrid>()->SetDataSource(grid);
    // At level 3 of "rising-tide", the row for level 2 is unlocked and the one for level 4 is
    // locked.
    all.Q<SpecialMoveDetails>()->SetDataSource(
        MakeData<SpecialMoveDetailsData>(hero, "rising-tide"));
    all.Q<EquippedBy>()->SetData(*hero);

    // Both items hold the same move, so any difference between their pictures comes from the
    // state.
    const auto token = MakeData<SpecialMoveItemData>(hero, "undertow"),
               move = MakeData<SpecialMoveItemData>(hero, "undertow");
    move->SetState(SpecialMoveItemState::Equipped);
    all.Q("token")->Q<SpecialMoveItem>()->SetDataSource(token);
    all.Q("move")->Q<SpecialMoveItem>()->SetDataSource(move);
}

void ShowOnesOfThePlayer(toolkit::Element& all) {
    // The costs cover 1, 2 and 3. The first gear has level 5, which is the highest in `MakeMove`.
    const heroes::GearPtr moves[] = {MakeMove("Rising Tide", "icon-special-rising-tide", 5, 1),
                                     MakeMove("Undertow", "icon-special-undertow", 3, 2),
                                     MakeMove("Avalanche", "icon-special-avalanche", 1, 3),
                                     MakeMove("Cyclone", "icon-special-cyclone", 1, 2)};
    // `at` decides which states a button shows: 0 is selected with a T5 hero, 1 has a T3 hero, 2
    // has a checked status box, and 3 has a locked one and a notification.
    int at = 0;
    for (const auto& move : moves) {
        auto& button = AddInstance<SpecialMoveButton>(*all.Q("buttons"));
        button.SetData(move);
        button.SetSelected(at == 0);
        if (at < 2) button.SetBind("aska_base_portrait", at ? Rarity::T3 : Rarity::T5);
        button.SetHasStatusBox(at >= 2);
        // Buttons 0 and 1 receive a status too, although their status box is off.
        button.SetStatus(at == 2 ? SpecialMoveStatus::Checked : SpecialMoveStatus::Locked);
        // Compares before it counts up, so the fourth button gets the notification. The lines
        // above need the old value, so the increment has to stay below them.
        button.SetNotification(at++ == 3);
        button.InlineStyle().SetMarginRight(toolkit::Length(24));
    }
    // Shows the same gear in each size, so that only the size differs, except that the medium one
    // also has the second style.
    for (const auto size : {SpecialMoveSize::Mini, SpecialMoveSize::Small, SpecialMoveSize::Medium,
                            SpecialMoveSize::Large}) {
        auto& move = AddInstance<SpecialMoveElement>(*all.Q("sizes"));
        move.SetButtonSize(size);
        move.SetData(moves[1]);
        if (size == SpecialMoveSize::Medium) move.SetButtonStyle(SpecialMoveStyle::Style2);
    }
    all.Q<SpecialMoveDetailsPanel>()->SetData(moves[0]);
    // With the hero passed in, the effect needs no characters manager to find a wearer.
    all.Q<SpecialEffectComponent>()->SetEffectData(*moves[0], {}, MakeHero("aska"));
}

void ShowOversurges(toolkit::Element& all) {
    // The return type is spelled out because a lambda would otherwise return the label by value,
    // and the calls below have to change the one in the document.
    const auto add = [&]() -> OversurgeLabel& {
        auto& label = AddInstance<OversurgeLabel>(*all.Q("oversurge"));
        label.InlineStyle().SetMarginBottom(toolkit::Length(6));
        return label;
    };
    add().SetData("+1");
    add().SetData("2", "3");
    add().SetIsMax(true);
    auto& large = add();
    large.SetSize(OversurgeLabelSize::Large);
    large.SetData("2", "3");
}

// The three helpers share one document and one picture, so a change to any of them affects the
// whole comparison.
TEST(SpecialMovePictures, WhereverTheyAreShown) {
    EXPECT_TRUE(
        LooksAsItShould("ui/widgets/specialmoves", "SpecialMoves", [](toolkit::Element& all) {
            ShowOnesOfAHero(all);
            ShowOnesOfThePlayer(all);
            ShowOversurges(all);
        }));
}

TEST(SpecialMovePictures, BeforeAnybodyHasThem) {
    EXPECT_TRUE(LooksAsItShould(
        "ui/widgets/specialmoves", "SpecialMovePreviews", [](toolkit::Element& all) {
            for (const auto* const move : {"rising-tide", "undertow"}) {
                auto& card = AddInstance<SpecialMovePreviewButton>(*all.Q("moves"));
                // Without any levels, both moves have level 0.
                card.SetData(MakeHeroWithMoves({})->GetSpecialMove(move));
                // `move` is a `const char*`. Comparing with a `std::string` compares the text,
                // while `==` on two pointers would compare addresses.
                card.SetExclusiveBackground(move == std::string("rising-tide"));
                card.Q<LocalizedLabel>()->SetText("EXCLUSIVE");
                card.SetNotification(move == std::string("undertow"));
            }
        }));
}

}  // namespace
}  // namespace ui
