/*
 * Fills two documents with item widgets in many states and expects `LooksAsItShould` to accept
 * both. `FillItems` covers cards, gear, rarities, tags and hero classes, and `FillCosts` covers
 * costs, avatars, buffs and rows. Widgets that occur several times are mostly created by `Add`,
 * while the others already stand in the document and are found with `Q`. Everything is put into
 * its final state without waiting, and the random corners of the cards come from a fixed seed.
 */
#include "engine/math/Math.h"
#include "platform/testing/Parse.h"
#include "toolkit/controls/Label.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/base/Indicators.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/base/ParallaxComponent.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/items/Avatar.h"
#include "ui/widgets/items/BuffInfo.h"
#include "ui/widgets/items/BuffsListView.h"
#include "ui/widgets/items/Cost.h"
#include "ui/widgets/items/CostsRow.h"
#include "ui/widgets/items/GearElement.h"
#include "ui/widgets/items/HeroClassElement.h"
#include "ui/widgets/items/IconRow.h"
#include "ui/widgets/items/ItemCard.h"
#include "ui/widgets/items/ItemRow.h"
#include "ui/widgets/items/RarityTag.h"
#include "ui/widgets/items/RewardItem.h"
#include "ui/widgets/items/Tag.h"
#include "zek/services/buffs/common/buffs.pb.h"

namespace ui {
namespace {

// The loops below show one widget for each of these. `Unspecified` is left out.
constexpr Rarity Rarities[] = {Rarity::T1, Rarity::T2, Rarity::T3, Rarity::T4, Rarity::T5};

/// Adds a new instance of the widget's document to the element of that name.
template <class T>
T& Add(toolkit::Element& widgets, const char* into) {
    // The document is found by the type's name, so `Add<Tag>` needs a document that is registered
    // under the name of `Tag` and contains one.
    const auto layout =
        UserInterface::Current().Documents().Layout(std::string(toolkit::TypeName<T>()));
    const auto instance = layout->Instantiate();
    // The instance joins the tree before the caller sets it up, and the tree keeps it alive once
    // the local pointer is gone. `into` must name an existing element, since the result is used
    // unchecked.
    widgets.Q(into)->Add(instance);
    return *instance->Q<T>();
}

void FillItems(toolkit::Element& widgets) {
    // The corners of an `ItemCard` are random, so the seed has to be set before the first card is
    // created. Adding or moving a card can change the corners of those after it.
    engine::Random::InitState(3);
    const std::pair<const char*, int> items[] = {{"icon-rewards-bottle-1", 5},
                                                 {"icon-currencies-soft", 1200},
                                                 {"icon-energy", 3},
                                                 {"icon-currencies-hard", 45},
                                                 {"icon-chest", 1}};
    // Two sizes of five items make ten cards, the large ones first. The amounts run from one digit
    // to four, which shows how the label copes with longer numbers.
    for (const auto size : {ItemCardSize::Large, ItemCardSize::Small}) {
        for (const auto& [icon, amount] : items) {
            auto& card = Add<ItemCard>(widgets, "cards");
            card.SetSize(size);
            card.SetData(icon, amount);
            // A card is invisible until it is shown. Skipping the animation gives it its final
            // look at once.
            card.Show(true);
        }
    }
    auto& frame = Add<ItemCard>(widgets, "cards");
    frame.SetType(ItemCardType::FRAME);
    // No amount is passed, so this is the one card here without a number.
    frame.SetData("frame_starter");
    frame.Show(true);

    // Writes the icon and level straight into the parts of the element, and returns it so that a
    // call can add one more state.
    const auto gear = [&](Rarity rarity, const char* icon, const char* level) -> GearElement& {
        auto& element = Add<GearElement>(widgets, "gears");
        element.SetRarity(rarity);
        element.Q<TrovImage>("gear-icon")->SetImage(icon);
        element.Q<toolkit::Label>("level-label-number")->SetText(level);
        return element;
    };
    // Icon and level stay the same, so these five differ only in their rarity.
    for (const Rarity rarity : Rarities) gear(rarity, "icon-gear-might", "12");
    // From here on each element adds a state of its own: maximum, empty checkbox, checked
    // checkbox, badge, disabled and the second style.
    gear(Rarity::T5, "icon-gear-agility", "30").SetIsMax(true);
    gear(Rarity::T3, "icon-gear-tactics", "7").SetHasCheckbox(true);
    auto& chosen = gear(Rarity::T4, "icon-gear-resilience", "9");
    // The checkbox is switched on before it is checked. Together with the T3 element above, both
    // of its states are visible.
    chosen.SetHasCheckbox(true);
    chosen.SetChecked(true);
    gear(Rarity::T2, "icon-gear-might", "1").Q<NotificationBadge>()->SetVisible(true);
    gear(Rarity::T3, "icon-gear-agility", "4").SetDisabled(true);
    gear(Rarity::T4, "icon-gear-tactics", "2").SetItemStyle(GearElementStyle::Style2);

    auto& pressed = Add<GearButton>(widgets, "gears");
    pressed.Q<GearElement>()->SetRarity(Rarity::T5);
    pressed.Q<TrovImage>("gear-icon")->SetImage("icon-gear-resilience");
    // Only the pointer-down event is sent and no release follows, so the button stays pressed in
    // the picture.
    pressed.Q({}, "invisible-button")->Send(toolkit::PointerDownEvent());

    // Each rarity appears twice, once in the default size and once small, in separate elements so
    // that the two rows can be compared.
    for (const Rarity rarity : Rarities) {
        Add<RarityTag>(widgets, "rarities").SetRarity(rarity);
        auto& small = Add<RarityTag>(widgets, "small-rarities");
        small.SetRarity(rarity);
        small.SetButtonSize(RarityTagSize::Small);
    }

    Add<Tag>(widgets, "tags").SetTagLabel("Menschen");
    // This call and the next differ in the text and in the last flag, which shows both values of
    // it. Latin and Japanese texts are mixed here and in the lists below, so both scripts have to
    // be drawn correctly.
    Add<Tag>(widgets, "tags").Init("人間", {}, true);
    Add<Tag>(widgets, "tags").Init("Brand", {}, false);
    auto& withIcon = Add<Tag>(widgets, "tags");
    withIcon.SetTagLabel("Heilung");
    withIcon.SetIconAddress("icon-effect-heal");
    auto& ofSet = Add<Tag>(widgets, "tags");
    ofSet.SetTagLabel("Set");
    ofSet.SetStyle(TagStyle::setTag);
    widgets.Q("tag-list")->Q<TagList>()->InitializeTags({"Nahkampf", "耐久"});
    // There are two tag lists, so each is looked up inside its own named parent. `Q<TagList>()` on
    // the whole document could not tell them apart.
    auto& compact = *widgets.Q("compact-tags")->Q<TagList>();
    compact.SetStyle(TagListStyle::Compact);
    compact.InitializeTags({"Helden", "飛鳥"});

    for (const char* const heroClass : {"might", "agility", "resilience", "tactics"}) {
        auto& element = Add<HeroClassElement>(widgets, "classes");
        element.SetHeroClass(heroClass);
        // Keeps the neighbouring class elements apart, as they are added one after the other to
        // the same parent.
        element.InlineStyle().SetMarginRight(toolkit::Length(14));
    }
    widgets.Q<IconRow>()->AddIcons({"hero_class_badge_might", "hero_class_badge_agility",
                                    "hero_class_badge_resilience", "hero_class_badge_tactics",
                                    "badge-aska", "badge-tock"});
    widgets.Q<CalloutText>()->SetText("Sieg!");
}

void FillCosts(toolkit::Element& widgets) {
    widgets.Q<Subheader>()->SetText("Rang erhöhen");
    // The three entries cover each order of the two numbers: 12500 is above 4000, 20 is below 150,
    // and 3 equals 3.
    widgets.Q<CostsRow>()->SetData({{"icon-currencies-soft", 12500, 4000},
                                    {"icon-dust", 20, 150},
                                    {"icon-rewards-bottle-3", 3, 3}});
    widgets.Q<ParallaxComponent>()->SetParallaxImage({{"screen_bg_01", "borin_base_pose"}});

    // Fills the data completely before it becomes the source of the avatar, so the avatar never
    // starts from a half-filled object.
    const auto avatar = [&](AvatarSize size, const char* portrait, int level, float progress) {
        const auto data = std::make_shared<AvatarData>();
        data->SetAsset(portrait);
        data->SetFrame("frame_starter");
        data->SetLevel(level);
        data->SetProgress(progress);
        auto& element = Add<Avatar>(widgets, "avatars");
        element.SetSize(size);
        element.SetDataSource(data);
    };
    // The five avatars cover three sizes, levels of one and two digits, and a progress from 0 to 1
    // with both ends included.
    avatar(AvatarSize::LARGE, "aska_base_portrait", 30, 0.6f);
    avatar(AvatarSize::LARGE, "torv_base_portrait", 8, 1);
    avatar(AvatarSize::SMALL, "default_base_portrait", 1, 0.2f);
    avatar(AvatarSize::SMALL, "hedda_base_portrait", 12, 0);
    avatar(AvatarSize::XSMALL, "tock_base_portrait", 5, 0.5f);

    BuffItemData buff{.Name = "Rückenwind",
                      .Description = "Deine Helden weichen 20 % schneller aus. 風が背中を押す。",
                      .IconAddress = "icon-stat-speed"};
    // The duration is a protobuf message, written here in text format. It is held by a pointer to
    // const, so it is built in one step rather than filled in afterwards.
    buff.Duration = std::make_shared<const zek::services::buffs::common::BuffDuration>(
        platform::Parse<zek::services::buffs::common::BuffDuration>(
            "value {duration_remaining: 3}"));
    widgets.Q<BuffInfo>()->SetBuffData(buff, {"badge-nyala", "badge-aska"}, {"Menschen"});
    auto& few = Add<ItemRow>(widgets, "rows");
    few.SetData({.Icon = "icon-rewards-bottle-5",
                 .CurAmount = 12,
                 .ItemLabel = "Große Flasche",
                 .ItemSubLabel = "+5 000 EP",
                 .ItemRarity = Rarity::T5,
                 .HasSelector = true,
                 .HasMaxButton = true});
    // Has to follow `SetData`, which would overwrite the amount. It moves 3 of the 12 items into
    // the selection, so the icon label shows 9 and the selector 3.
    few.SetSelectedAmount(3);
    auto& rare = Add<ItemRow>(widgets, "rows");
    // Whether the rarity is shown is not part of `ItemRowData`, so it survives the `SetData`
    // below. This row has no selector, because `HasSelector` stays false.
    rare.SetShowRarity(true);
    rare.SetData({.Icon = "icon-consumables-revive",
                  .CurAmount = 1,
                  .ItemLabel = "復活の薬",
                  .ItemRarity = Rarity::T3});

    std::vector<BuffItemData> buffs;
    for (const char* const icon : {"icon-effect-attack-up", "icon-effect-defense-up",
                                   "icon-effect-heal", "icon-stat-speed", ""}) {
        buffs.push_back({.IconAddress = icon});
    }
    widgets.Q("buffs")->Q<BuffsListView>()->SetModifiersContent(buffs);
    // Keeps the last two of the five entries, so the second list shows how few buffs are arranged.
    // It must come after the full list has been passed on.
    buffs.erase(buffs.begin(), buffs.end() - 2);
    widgets.Q("few-buffs")->Q<BuffsListView>()->SetModifiersContent(buffs);
    widgets.Q("cost")->Q<Cost>()->SetData(CostData{"1 200", "icon-currencies-hard"});
    // Shows a cost that has a text but no icon, next to the one with both.
    widgets.Q("plain-cost")->Q<Cost>()->SetData(CostData{"Kostenlos"});
    widgets.Q<RewardItem>()->SetData("icon-ticket", 5);
    widgets.Q<ProgressIndicator>()->SetData(5, 3);
}

TEST(ItemPictures, AllWidgetsInEveryState) {
    // `EXPECT_TRUE` doesn't stop the test, so the second document is checked even if the first one
    // differs.
    EXPECT_TRUE(LooksAsItShould("ui/widgets/items", "Items", FillItems));
    EXPECT_TRUE(LooksAsItShould("ui/widgets/items", "Costs", FillCosts));
}

}  // namespace
}  // namespace ui
