/*
 * Checks how the hero widgets look by comparing them with pictures. FillRoster and FillTeam put
 * widgets into named places of a layout and are handed to the picture helper, while the heal test
 * builds its own interface and joins three screens into one image. Both ways create widgets
 * through Add, which loads a widget's layout by its type name, and take their heroes from the same
 * small cast. Changing an entry of the cast therefore changes several pictures at once.
 */
#include "base/Files.h"
#include "base/Json.h"
#include "engine/Components.h"
#include "engine/assets/AddressableManager.h"
#include "engine/core/Template.h"
#include "engine/graphics/PictureTesting.h"
#include "render/Renderer.h"
#include "ui/Elements.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/heroes/Badges.h"
#include "ui/widgets/heroes/HeroCardSlot.h"
#include "ui/widgets/heroes/HeroCardVariants.h"
#include "ui/widgets/heroes/HeroLevel.h"
#include "ui/widgets/heroes/HeroTesting.h"
#include "ui/widgets/heroes/LevelBadge.h"
#include "ui/widgets/heroes/VSPowerBar.h"

namespace ui {
namespace {

struct Shown {
    const char* Name;
    Rarity Tier;
    const char* Class;
    int Level, Power;
};
// The order matters, because the tests pick heroes by index: Cast[3] is hedda, the hero of both
// the large card and the heal animation. FillRoster also needs at least as many entries here as it
// has states.
constexpr Shown Cast[] = {
    {"aska", Rarity::T5, "agility", 30, 4820}, {"nyala", Rarity::T4, "tactics", 27, 4310},
    {"torv", Rarity::T3, "might", 22, 3640},   {"hedda", Rarity::T5, "tactics", 30, 4905},
    {"tock", Rarity::T2, "agility", 14, 1980}, {"borin", Rarity::T1, "resilience", 8, 1120}};

heroes::ICharacterPtr Hero(const Shown& hero) {
    return MakeHero(hero.Name, hero.Tier, hero.Class, hero.Level, hero.Power);
}

// Creates a widget from the layout named after its type and adds it to the part called `into`, or
// to `widgets` itself if that is null. The named part must exist and the layout must contain a T,
// since both are dereferenced without a check.
template <class T>
T& Add(toolkit::Element& widgets, const char* into) {
    const auto layout =
        UserInterface::Current().Documents().Layout(std::string(toolkit::TypeName<T>()));
    const auto instance = layout->Instantiate();
    (into ? *widgets.Q(into) : widgets).Add(instance);
    // The instance is the root of the layout, so the widget itself has to be looked up inside it.
    return *instance->Q<T>();
}

void FillRoster(toolkit::Element& widgets) {
    for (const Shown& hero : Cast) Add<HeroCard>(widgets, "roster").SetData(Hero(hero));
    const std::pair<HeroCardState, float> states[] = {
        {HeroCardState::SELECTED, 1}, {HeroCardState::LOCKED, 1}, {HeroCardState::WISHLIST, 1},
        {HeroCardState::FULL, 0.6f},  {HeroCardState::FULL, 0},   {HeroCardState::EMPTY, 1}};
    // Walks through the cast in step with the states, so tock, the fifth hero, gets the card with
    // health 0. Six states use up the six heroes; one more state would read past the end of the
    // array.
    const Shown* hero = Cast;
    for (const auto& [state, health] : states) {
        HeroCard& card = Add<HeroCard>(widgets, "states");
        card.SetData(Hero(*hero++), base::Observable<float>(base::Return(health)));
        // The state is set after the data, so each card already has its hero when it changes its
        // look.
        card.SetState(state);
        if (state == HeroCardState::WISHLIST) card.SetNotification(true, false);
    }
}

void FillTeam(toolkit::Element& widgets) {
    Add<HeroCardLarge>(widgets, "large")
        .SetData(Hero(Cast[3]), base::Observable<float>(base::Return(0.7f)));

    auto& chosen = Add<HeroCardSlot>(widgets, "slots");
    chosen.SetHeroCardData(Hero(Cast[0]));
    auto& swapped = Add<HeroCardSlot>(widgets, "slots");
    swapped.SetHeroCardData(Hero(Cast[2]));
    swapped.SetCanDelete(false);
    swapped.ShowSwap();
    // This slot gets no hero, so the picture shows the highlight on an empty slot.
    auto& aimedAt = Add<HeroCardSlot>(widgets, "slots");
    aimedAt.SetCanDelete(false);
    aimedAt.Highlight();
    auto& costume = Add<CostumeCardButton>(widgets, "slots");
    costume.SetData("nyala_base_pose");
    costume.SetIsEquipped(true);
    costume.SetSelectedState(true);
    // The left team has 8460 of 14750, a share of about 0.574, which puts the marker at about 42.6
    // percent from the left.
    widgets.Q<VSPowerBar>()->SetPowerBar(8460, 6290);

    const CardTypeEnum types[] = {CardTypeEnum::LARGE, CardTypeEnum::LARGE,  CardTypeEnum::SMALL,
                                  CardTypeEnum::SMALL, CardTypeEnum::XSMALL, CardTypeEnum::XSMALL};
    int next = 0;
    for (const CardTypeEnum type : types) {
        auto& card = Add<HeroCardMini>(widgets, "minis");
        card.SetCardType(type);
        // Health rises by 0.14 with each card, from 0.3 on the first to 1 on the sixth, so the
        // bars differ visibly.
        card.SetData(Hero(Cast[next]), base::Observable<float>(base::Return(0.3f + 0.14f * next)));
        // The increment comes first, so it is the second card, nyala, that is selected.
        if (++next == 2) card.SetState(HeroCardState::SELECTED);
    }

    auto& level = Add<HeroLevelWithDetails>(widgets, "badges");
    level.SetData(20, 3);
    // The maximum equals the level from SetData, so this is the look of a hero at the highest
    // level.
    level.SetMaxLevel(20);
    level.SetProgress(0.7f);
    for (const auto size : {BadgeSize::Large, BadgeSize::Small, BadgeSize::XSmall}) {
        auto& badge = Add<LevelBadge>(widgets, "badges");
        badge.SetSize(size);
        badge.SetRarity(Rarity::T4);
        badge.SetLevel("27");
    }
    Add<CostBadge>(widgets, "badges").SetCost(2);
    Add<CostBadge>(widgets, "badges").SetCost(1);
    Add<EquipBadge>(widgets, "badges").Show(true);
    auto& worn = Add<EquipBadge>(widgets, "badges");
    worn.SetType(EquipBadgeStyle::Equipped);
    worn.SetHeroIcon("torv_base_portrait");
    worn.Show(true);
    Add<VariableBadge>(widgets, "badges").SetValue("x2");
    Add<GenericEmptySlot>(widgets, "badges").Highlight();
}

TEST(HeroPictures, AllRaritiesAndStates) {
    EXPECT_TRUE(LooksAsItShould("ui/widgets/heroes", "Roster", FillRoster));
    EXPECT_TRUE(LooksAsItShould("ui/widgets/heroes", "Team", FillTeam, 1));
}

/// Adds the effects that the game's boot scene has for the interface.
void AddInterfaceEffects() {
    engine::RegisterComponents();
    render::RegisterComponents();
    RegisterComponents();
    base::Json scene = base::ParseJson(base::ReadFile("content/scenes/boot.scene.json"));
    // Keeps only the children with this name, so the rest of the boot scene isn't created in the
    // test.
    std::erase_if(scene["children"].get_ref<base::Json::array_t&>(),
                  [](const base::Json& child) { return child["name"] != "Interface effects"; });
    engine::Instantiate(
        *engine::ReadTemplate(scene, [](std::string_view address) -> engine::Object* {
            const auto handle =
                engine::AddressableManager::Instance().LoadAssetAsync<engine::Object>(
                    std::string(address));
            // The template reader needs the object as a return value, so the asynchronous load is
            // waited for here.
            handle.Wait();
            return handle.Result();
        }));
}

// Compares three moments of the animation.
TEST(HeroPictures, TheHealAnimationMatchesItsPictures) {
    constexpr int Width = 340, Height = 440;
    TestInterface test({}, TestInterface::Outputs::Offscreen);
    AddInterfaceEffects();
    toolkit::Panel& panel = test.Interface.PanelOf({});
    const auto cards = std::make_shared<toolkit::Element>();
    cards->InlineStyle().SetPadding(12);
    panel.Root().Add(cards);
    // The card follows this subject, so a later OnNext reaches it as a change of health rather
    // than as new data.
    const base::BehaviorSubject<float> health(0.3f);
    auto& card = Add<HeroCardLarge>(*cards, nullptr);
    card.SetData(Hero(Cast[3]), health);
    // Runs at least one second before the first check, so that images get the chance to start
    // loading.
    do {
        test.RunSeconds(1);
    } while (std::ranges::any_of(card.All<AsyncImage>(), &AsyncImage::IsLoading));
    // Seeded after the loading, whose length can vary, so that the animation starts from the same
    // random numbers in each run.
    engine::Random::InitState(1);
    health.OnNext(1);
    engine::Image moments(Width * 3, Height);
    for (int i = 0; i < 3; ++i) {
        // The screens are taken about 0.6, 1.2 and 1.8 seconds after the health changed.
        test.RunSeconds(0.6f);
        const engine::Image shown = test.Application.ReadScreen();
        for (int y = 0; y < Height; ++y) {
            // Copies one row with four values per pixel, 1360 for a width of 340. The three
            // screens start at x = 0, 340 and 680 of the joined image.
            std::copy_n(shown.At(0, y), Width * 4, moments.At(i * Width, y));
        }
    }
    EXPECT_TRUE(engine::LooksLike(moments, "ui/widgets/heroes/testing/Healed.png"));
}

}  // namespace
}  // namespace ui
