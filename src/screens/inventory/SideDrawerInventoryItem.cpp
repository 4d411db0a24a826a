/*
 * Shows one thing from the inventory in a drawer and lets the player sell, salvage or upgrade it.
 * OnInit fills the parts that depend on the kind of thing, and ends in ShowInfo, which sets up the
 * info view. ShowSale turns that into the sale view, and ShowInfo turns it back on Cancel. Both
 * views share `_amount`, which feeds the proceeds, and the class "sell-drawer" tells other methods
 * which view is on. Sell and Salvage both go through Send and Ended, which close the drawer after
 * a success.
 */
#include "screens/inventory/SideDrawerInventoryItem.h"

#include "engine/core/World.h"
#include "heroes/gears/GearsUtils.h"
#include "heroes/roster/CharactersManager.h"
#include "heroes/schemas/Characters.h"
#include "screens/herodetails/Runes.h"
#include "screens/herodetails/UpgradeGearScreen.h"
#include "screens/inventory/InventoryCard.h"
#include "toolkit/controls/Label.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/drawers/SideDrawerHeader.h"
#include "ui/drawers/SideDrawerInventoryItemHeader.h"
#include "ui/drawers/SideDrawerInventoryStats.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"
#include "ui/modals/SalvageRuneModal.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/heroes/HeroCard.h"
#include "ui/widgets/items/ItemRow.h"
#include "ui/widgets/specialmoves/SpecialMoveDetails.h"
#include "ui/widgets/specialmoves/SpecialMoveWidget.h"
#include "ui/widgets/texts/GearUtils.h"
#include "ui/widgets/texts/RichTextElement.h"

namespace ui {

using enum StandardButtonStyle;
using enum InventoryUnitCategory;

namespace {

// How long the sale view ignores its confirm button after it opens. If it opens at 12.0 seconds, a
// sale is possible from 12.3.
constexpr float DoubleTapSeconds = 0.3f;

/// Calls the free function `Name`, which `Element::Name` hides inside the drawer.
std::string NameOf(const auto& thing) { return Name(thing); }

/// The title of an equipped special move includes the hero's name.
std::string TitleOf(const InventoryThing& thing) {
    // Only special moves are asked for their wearer, so a rune keeps its plain name even when it
    // is equipped.
    const auto wearer = thing.Unit.Category == SpecialMove ? thing.Wearer() : nullptr;
    return wearer ? StringUtils::Format(InventoryStrings::SpecialMoveDrawerTitle,
                                        NameOf(*wearer->Template()), thing.Unit.Name)
                  : thing.Unit.Name;
}

// Needs a thing with gear or an item: without gear, the item is dereferenced unchecked. OnInit
// returns early if both are missing.
std::string SubtitleOf(const InventoryThing& thing) {
    if (thing.Gear) {
        return StringUtils::Format(CommonStrings::LVLWithValue, thing.Now->LevelXP.Level);
    }
    using zek::assets::presentables::common::presentables::SubtitlePresentable;
    const auto subtitle = thing.Item->TryGetPresentable<SubtitlePresentable>();
    return subtitle ? subtitle->subtitle_localized().translated() : "";
}

/// Returns the icons of all heroes who can equip the gear, whether or not the player has them.
std::vector<std::string> CanBeEquipped(const trov::assets::gears::client::Template& gear) {
    const auto* const heroes = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    std::vector<std::string> icons;
    if (!heroes) return icons;
    for (const auto& hero : heroes->TemplateMap().Entities()) {
        const std::string& icon = hero->presentable().icon();
        const std::string& needed = gear.tag_requirement();
        // Gear without a required tag fits every hero. Otherwise the tag may be among the visible
        // or the hidden tags of the hero.
        const bool fits = needed.empty() || std::ranges::count(hero->tags(), needed) > 0 ||
                          std::ranges::count(hero->hidden_tags(), needed) > 0;
        // Heroes who share an icon are listed once, in the order of the templates.
        if (fits && std::ranges::count(icons, icon) == 0) icons.push_back(icon);
    }
    return icons;
}

}  // namespace

void SideDrawerInventoryItem::OnInit() {
    ScreenWithSideDrawer::OnInit();
    Footer()->SetButtonRowVisible(true);
    // Default data holds an empty thing. Everything below dereferences its item or its gear state,
    // so there is nothing to show.
    if (!Thing().Item && !Thing().Gear) return;
    ShowHeader();
    const auto category = Thing().Unit.Category;
    MustQ<RichTextElement>(*this, "description")
        .SetRichText(Thing().Item ? Thing().Item->Description()
                                  : Thing().Now->Presentable.Description);
    // Sets each part to visible or hidden explicitly, so the result doesn't depend on what the
    // layout starts with.
    for (const char* const part : {"stats", "set-bonus"}) SetVisible(Q(part), category == Gear);
    for (const char* const part : {"effects", "equippable-by"}) {
        SetVisible(Q(part), category == SpecialMove);
    }
    if (category == Gear) ShowRune();
    // Has to follow the loop above, which shows both "effects" and "equippable-by" for a move.
    // ShowMove() then leaves just one of them visible.
    if (category == SpecialMove) ShowMove();
    ShowWearer();
    // For a rune, the salvage dialog shows the proceeds.
    SetVisible(Q("proceeds"), Thing().SellPrice && category != Gear);
    // Comes last and picks the title, the buttons and the amount for the info view.
    ShowInfo();
}

void SideDrawerInventoryItem::Bind() {
    ScreenWithSideDrawer::Bind();
    _proceeds.emplace(MustQ(*this, "proceeds__cards"));
    // The proceeds observe `_amount`, so SetAmount() is all it takes to update them.
    _proceeds->Add(Thing().Unit, Thing().SellPrice, _amount);
    if (!Thing().Item) return;
    // Skips the first value and reacts to later changes, such as a sale made elsewhere. Gear
    // without an item has no quantity to follow, and is covered by `_untilGone` after a failed
    // sale.
    Subs.Add(Thing().Item->QuantityAsObservable().Skip(1).Subscribe([this](int64_t left) {
        if (left == 0) return Close();
        if (auto* const card = Q<InventoryCard>()) card->DataSourceOfType()->SetAmount(left);
        // In the info view the amount stays at 1, whatever the quantity.
        if (!HasClass("sell-drawer")) return;
        // A selection that is now too large goes back to 0, which disables the button until the
        // player chooses again. With 3 left, 5 becomes 0 while 2 stays 2. Choose() also narrows
        // the range of the selector to the new quantity.
        Choose(_amount.Value() > left ? 0 : static_cast<int>(_amount.Value()));
    }));
}

void SideDrawerInventoryItem::ShowHeader() {
    auto& header = MustQ<SideDrawerInventoryItemHeader>(*this);
    header.SetSubtitle(SubtitleOf(Thing()));
    header.SetIcon(MakeInventoryCard(Thing()));
    header.SetRarity(Thing().Gear ? Thing().Rarity.value_or(Rarity::Unspecified)
                                  : Rarity::Unspecified);
    if (!Thing().Gear) return;
    const int maxLevel = Thing().Now->LevelProfile->max_level();  // 0 if unknown
    // An unknown maximum must not count as reached: without the first check, any level would be at
    // least 0.
    header.SetIsMax(maxLevel > 0 && Thing().Now->LevelXP.Level >= maxLevel);
    if (Thing().Unit.Category != SpecialMove) return;
    header.SetMoveCost(
        SpecialMoveElement::GetSpecialMoveCostFromLevelProfile(Thing().Now->LevelProfile->i_d()));
}

void SideDrawerInventoryItem::ShowRune() {
    WriteText(*this, "stats-title", InventoryStrings::Effects);
    MustQ<SideDrawerInventoryStats>(*this).SetStats(Thing().Now->Stats);
    WriteText(*this, "set-bonus-title", RuneStrings::RuneSetBonus);
    Element& bonus = MustQ(*this, "set-bonus-rows");
    // Without this, a second call would add the same rows again.
    bonus.Clear();
    if (const auto row = UserInterface::Current().Documents().Layout("RuneSetBonusRow")) {
        bonus.Add(GearUtils::BuildRuneSetBonusRows(*Thing().Gear, *row));
    }
}

void SideDrawerInventoryItem::ShowMove() {
    // A worn move shows its effects, and a free one shows the heroes who could equip it.
    const bool isWorn = Thing().IsWorn();
    SetVisible(Q("effects"), isWorn);
    SetVisible(Q("equippable-by"), !isWorn);
    if (isWorn) {
        MustQ<SpecialEffectComponent>(*this).SetEffectData(*Thing().Gear);
        return;
    }
    WriteText(*this, "equippable-by__note", InventoryStrings::UnequippedDescription);
    WriteText(*this, "equippable-by__title", InventoryStrings::CanBeEquippedBy);
    Element& heroes = MustQ(*this, "equippable-by__heroes");
    heroes.Clear();
    for (const std::string& icon : CanBeEquipped(*Thing().Now->Template)) {
        const auto image = std::make_shared<TrovImage>();
        image->AddClass("item-drawer__hero");
        heroes.Add(image);
        image->SetImageIfThere(icon);
    }
}

void SideDrawerInventoryItem::ShowWearer() {
    const auto wearer = Thing().Wearer();
    SetVisible(Q("equipped-by"), wearer != nullptr);
    if (!wearer) return;
    auto& card = MustQFromInstance<HeroCard>(*this, "equipped-by");
    card.SetData(wearer);
    // Here the card only shows who wears the thing; a click on it doesn't open the hero's details.
    card.SetShowDetailsOnClick(false);
    WriteText(*this, "equipped-by-title",
              std::string(InventoryStrings::EquippedBy) + "\n" + NameOf(*wearer->Template()));
}

// Also the way back from ShowSale(), so it resets what that method changes: the class, the size
// and title of the header, the title of the proceeds, the amount and the buttons.
void SideDrawerInventoryItem::ShowInfo() {
    // Has to come before SetAmount(), which would otherwise treat the last button as the one that
    // confirms a sale.
    RemoveClass("sell-drawer");
    const auto category = Thing().Unit.Category;
    auto& header = MustQ<SideDrawerInventoryItemHeader>(*this);
    header.SetSize(HeaderSize::LARGE);
    header.SetTitle(TitleOf(Thing()));
    WriteText(
        *this, "proceeds__title",
        category == SpecialMove ? InventoryStrings::SellValue : InventoryStrings::ValuePerItem);
    // With an amount of 1, the proceeds are the value of a single item.
    SetAmount(1);
    auto& buttons = *Footer()->ButtonRow();
    buttons.ClearButtons();
    const auto upper = [](const Text& text) { return StringUtils::ToUpper(std::string(text)); };
    if (category == Gear) {
        // Has to stay the first button, because Salvage() passes the first one to Send().
        buttons.AddButton(Secondary, upper(InventoryStrings::Salvage), [this] { Salvage(); });
        buttons.AddButton(Primary, upper(InventoryStrings::Upgrade), [this] {
            ScreenManager::Instance()->ShowScreen<UpgradeGearScreen>(
                std::make_shared<UpgradeGearScreenData>(Thing().Gear));
            Close();
        });
        return;
    }
    if (Thing().SellPrice) {
        buttons.AddButton(Secondary, InventoryStrings::Sell, [this] { ShowSale(); });
    }
    // Boosts can only be used on the way into a fight, so this button is disabled.
    if (Thing().Unit.ModelId.find("boost") != std::string::npos && category != SpecialMove) {
        buttons.AddButton(Primary, upper(InventoryStrings::Use), {}, StandardButtonSize::Medium,
                          false);
    }
}

void SideDrawerInventoryItem::ShowSale() {
    // Set before Choose(), because SetAmount() enables or disables the confirm button only when
    // this class is present.
    AddClass("sell-drawer");
    _mayBeSoldFrom = engine::Time().time + DoubleTapSeconds;
    const bool isMove = Thing().Unit.Category == SpecialMove;
    ShowText(*this, "sell-warning",
             isMove ? std::string(InventoryStrings::ConfirmSellSpecial) : "");
    auto& header = MustQ<SideDrawerInventoryItemHeader>(*this);
    if (isMove) {
        header.SetSize(HeaderSize::SMALL);
    } else {
        header.SetTitle(StringUtils::Format(InventoryStrings::SellWithItem, Thing().Unit.Name));
    }
    WriteText(*this, "proceeds__title",
              isMove ? InventoryStrings::SellValue : InventoryStrings::TotalSellValue);
    auto& buttons = *Footer()->ButtonRow();
    buttons.ClearButtons();
    buttons.AddButton(Secondary, StringUtils::ToUpper(std::string(InventoryStrings::Cancel)),
                      [this] { ShowInfo(); });
    // Has to stay the last button, because SetAmount() and Sell() take the last one in the row.
    buttons.AddButton(Primary,
                      isMove ? std::string(InventoryStrings::Sell)
                             : StringUtils::ToUpper(std::string(InventoryStrings::Confirm)),
                      [this] { Sell(); });
    auto& row = MustQFromInstance<ItemRow>(*this, "sell-row");
    SetVisible(&row, !isMove);
    // A move is sold whole, so it needs no selector and keeps the amount of 1 from ShowInfo().
    if (isMove) return;
    row.SetData({.HasSelector = true, .HasMaxButton = true});
    row.SetSelectorSize(SelectorSize::MEDIUM);
    row.SelectorCallback = [this, &row](int) { SetAmount(row.NumSelected()); };
    row.OnMaxPressed = [this] { Choose(MostToSell()); };
    // Starts at 0, so the confirm button is disabled until the player picks an amount. The buttons
    // must exist by now, because SetAmount() reaches for the last one.
    Choose(0);
}

// Needs a thing with an item. Reads the quantity at each call, so it follows changes while the
// drawer is open.
int SideDrawerInventoryItem::MostToSell() const {
    return economy::WholeQuantity(static_cast<double>(Thing().Item->Quantity()));
}

void SideDrawerInventoryItem::Choose(int amount) {
    auto& row = MustQFromInstance<ItemRow>(*this, "sell-row");
    // Renews the range at each call, since the quantity may have changed since the last one. With
    // 7 left, the selector runs from 0 to 7.
    row.SetRange(0, MostToSell());
    row.UpdateAmount(MostToSell());
    row.SetSelectedAmount(amount);
    SetAmount(amount);
}

void SideDrawerInventoryItem::SetAmount(int amount) {
    _amount.OnNext(amount);
    const auto& buttons = Footer()->ButtonRow()->GetButtons();
    // In the info view the last button is a different one, such as Upgrade, or there is none at
    // all, and back() on an empty list is undefined.
    if (HasClass("sell-drawer")) buttons.back()->GetOrCreateData()->SetIsEnabled(amount > 0);
}

// A template because Sell() and Salvage() send different messages. The message is moved into the
// action, so it outlives this call, and it goes out only when the action runs.
template <class T>
void SideDrawerInventoryItem::Send(StandardButton& button, T sale) {
    const ButtonAction send(
        [this, sale = std::move(sale)] { return Ended(GameUIManager::Ask(sale)); });
    send(*button.GetOrCreateData());
}

base::Task<> SideDrawerInventoryItem::Ended(base::Task<> sale) {
    // Close() and the player can both let go of the drawer while the sale is pending, and the code
    // after the wait still uses its members.
    const auto hold = shared_from_this();
    co_await sale.Ended();
    if (!GetPanel()) {
        // The player has already closed the drawer.
    } else if (!sale.Error()) {
        Close();
    } else if (Thing().Gear) {  // the sale may still have succeeded
        // Closes the drawer as soon as the gear disappears. Things with an item don't need this,
        // because the subscription in Bind() closes the drawer when none are left.
        _untilGone = OnceGone(Thing().Gear, [this] { Close(); });
    }
    // Passes the outcome of the sale, including an error, on to the button's action.
    co_await sale;
}

void SideDrawerInventoryItem::Sell() {
    // Ignore the second tap of a double tap that has opened this view.
    if (engine::Time().time < _mayBeSoldFrom) return;
    // Built before the question is asked and captured by value, so the player confirms exactly the
    // amount that was selected at the tap.
    const TrovSellInventoryItemsMessage sale(
        {{Thing().Unit, economy::WholeQuantity(_amount.Value())}});
    StandardButton& button = *Footer()->ButtonRow()->GetButtons().back();
    const auto wearer = Thing().Wearer();
    // Only equipped things need a second confirmation.
    if (!wearer) return Send(button, sale);
    ModalUtils::Confirm(InventoryStrings::CurrentlyEquipped,
                        StringUtils::Format(InventoryStrings::ConfirmSellEquippedGear,
                                            Thing().Unit.Name, NameOf(*wearer->Template())),
                        WhileAlive(*this, [this, sale, &button] { Send(button, sale); }), {},
                        InventoryStrings::Confirm);
}

void SideDrawerInventoryItem::Salvage() {
    ScreenManager::Instance()->ShowOverlay<SalvageRuneModal>(
        std::make_shared<SalvageRuneModalScreenData>(
            Thing().Gear, WhileAlive(*this, [this] {
                // The first button is Salvage, as set up by ShowInfo(). Unlike Sell(), this names
                // a price derived from the gear, with a count of 1.
                Send(*Footer()->ButtonRow()->GetButtons().front(),
                     TrovGamestoreSellMessage(heroes::GearsUtils::GetGearPriceId(*Thing().Gear), 1,
                                              Thing().Unit.PriceContext));
            })));
}

}  // namespace ui
