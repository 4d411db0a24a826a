/*
 * Tests searches through objects that refer to each other by name. The fixture keeps the objects
 * in a map and registers a provider that resolves a `SourcePresentable` to an entry of that map.
 * Rarities serve as markers: the order of the numbers found shows the path of the search. Two
 * tests at the end cover the name, description and icon shown for an object, and need no fixture.
 */
#include "platform/assets/Presentables.h"

#include <gtest/gtest.h>

#include "platform/assets/PresentableExpansionManager.h"
#include "platform/assets/StandardPresentables.h"
#include "zek/assets/presentables/common/presentables.pb.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace platform {
namespace {

using zek::assets::presentables::common::PresentablesContainer;
using zek::assets::presentables::common::presentables::OrderPresentable;
using zek::assets::presentables::common::presentables::RarityPresentable;
using zek::assets::presentables::common::presentables::SourcePresentable;

RarityPresentable Rarity(int rarity) {
    RarityPresentable presentable;
    presentable.set_rarity(rarity);
    return presentable;
}

/// Returns a presentable that refers to another object by its name.
SourcePresentable Reference(const std::string& name) {
    SourcePresentable presentable;
    presentable.set_source(name);
    return presentable;
}

// Without an `Asset`, the object has only its added presentables.
struct Item : WithPresentablesContainer {
    const PresentablesContainer* PresentablesContainerFrom() const override {
        return Asset ? &*Asset : nullptr;
    }
    std::optional<PresentablesContainer> Asset;
};

// Runs the search for one presentable along with the search for all, and checks that the first
// finds the head of the list. The tests below thus cover both.
std::vector<int> RaritiesOf(const Item& item, bool includeExpansion = true) {
    std::vector<int> rarities;
    for (const auto& found : item.TryGetPresentables<RarityPresentable>(includeExpansion)) {
        rarities.push_back(found.rarity());
    }
    const auto first = item.TryGetPresentable<RarityPresentable>(includeExpansion);
    // `!rarities.empty()` counts as 0 or 1, so the range holds the first rarity or nothing.
    EXPECT_EQ(first ? std::vector{first->rarity()} : std::vector<int>{},
              std::vector(rarities.begin(), rarities.begin() + !rarities.empty()));
    return rarities;
}

class PresentablesTest : public testing::Test {
protected:
    // Runs before the members are destroyed, so `_provider` ends after the manager was disposed.
    // The subscription holds just a weak pointer to the manager and allows this.
    ~PresentablesTest() override { PresentableExpansionManager::Get().Dispose(); }

    /// Adds an object whose asset has a rarity and refers to other objects.
    Item& Add(const std::string& name, int rarity, const std::vector<std::string>& references) {
        auto& item = *(_items[name] = std::make_shared<Item>());
        // A temporary object that packs the presentables. Its sources are then copied to the real
        // asset, so that they don't count as added by the client.
        Item asset;
        asset.AddPresentables(Rarity(rarity));
        for (const auto& reference : references) asset.AddPresentables(Reference(reference));
        item.Asset.emplace();
        for (const auto* source : asset.PresentableSources()) *item.Asset->add_sources() = *source;
        return item;
    }

    // Declared before `_provider`, whose callback uses it. Members are destroyed in reverse order,
    // so the subscription ends while the map still exists.
    std::map<std::string, std::shared_ptr<Item>> _items;
    base::Subscription _provider =
        PresentableExpansionManager::Get().RegisterPresentableExpansionProvider(
            [this](const auto& presentable) -> std::shared_ptr<Item> {
                const auto reference = TryUnpack<SourcePresentable>(presentable.data());
                // An unknown name creates an entry with a null pointer, which the manager leaves
                // out of its result. References to missing objects are thus ignored.
                return reference ? _items[reference->source()] : nullptr;
            });
};

TEST_F(PresentablesTest, ListsOwnThenReferencedThenAddedPresentables) {
    Add("gem", 3, {});
    Item& sword = Add("sword", 1, {"gem", "nothing"});
    sword.AddPresentables(Rarity(9));
    // The asset gives 1, its reference to `gem` gives 3, `nothing` gives no object, and the added
    // 9 comes last.
    EXPECT_EQ(RaritiesOf(sword), (std::vector{1, 3, 9}));
    EXPECT_EQ(RaritiesOf(sword, false), (std::vector{1, 9}));
    EXPECT_FALSE(sword.TryGetPresentable<OrderPresentable>());
    // One rarity and two references from the asset, and one added rarity. The rarity of `gem`
    // isn't counted.
    EXPECT_EQ(sword.NumPresentables(), 4);

    // Presentables added by the client are expanded even if those of the asset aren't.
    sword.AddPresentables(Reference("gem"));
    // The 3 now comes last, because `gem` is reached through the added reference and no longer
    // through the asset.
    EXPECT_EQ(RaritiesOf(sword, false), (std::vector{1, 9, 3}));

    _provider.End();
    // Without the provider, the references are still there but lead nowhere, so the 3 is gone.
    EXPECT_EQ(RaritiesOf(sword), (std::vector{1, 9}));
}

// The path is `a`, `b`, `c`, with links back to `a` and `b` and one from `a` to itself. The
// reference added to `b` closes a further cycle outside of the assets.
TEST_F(PresentablesTest, SupportsCircularReferences) {
    Item& a = Add("a", 1, {"a", "b"});
    Add("b", 2, {"c"}).AddPresentables(Reference("a"));
    Add("c", 3, {"a", "b"});
    EXPECT_EQ(RaritiesOf(a), (std::vector{1, 2, 3}));
    // Nothing matches this type, so the visitor can't end the search early. It has to come to an
    // end by itself.
    EXPECT_FALSE(a.TryGetPresentable<OrderPresentable>());
}

// Each of the 12 objects refers to all 12, itself included. Without a record of visited
// containers, the search would go round in circles. The order is ascending because each object
// leads on to the lowest number not yet visited.
TEST_F(PresentablesTest, EachReferencedAssetIsListedOnce) {
    std::vector<std::string> names;
    for (int i = 0; i < 12; ++i) names.push_back(std::to_string(i));
    for (int i = 0; i < 12; ++i) Add(names[i], i, names);
    EXPECT_EQ(RaritiesOf(*_items["0"]), (std::vector{0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11}));
}

TEST_F(PresentablesTest, AnObjectWithoutAnAssetKeepsWhatIsAdded) {
    Item item;
    EXPECT_EQ(RaritiesOf(item), std::vector<int>());
    // The result is 2 because the reference to `gem` is copied along with the rarity. No such
    // object exists in this test, so it adds nothing to the list below.
    EXPECT_EQ(item.AddPresentables(Add("sword", 1, {"gem"})), 2);
    EXPECT_EQ(item.AddPresentables(*Add("shield", 2, {}).Asset), 1);
    // Goes through the range template, which packs each message.
    EXPECT_EQ(item.AddPresentables(std::vector{Rarity(3), Rarity(4)}), 2);
    EXPECT_EQ(RaritiesOf(item), (std::vector{1, 2, 3, 4}));
}

// A name and an icon are both required, while the description may be empty. A null pointer is
// accepted and counts as not valid.
TEST(NameDescriptionIcon, IsValidWithANameAndAnIcon) {
    using zek::assets::presentables::common::presentables::Universal;
    const auto isValid = [](const char* name, const char* icon) {
        const NameDescriptionIcon shown(
            std::make_shared<NameDescriptionIcon::Presentable>(Universal(name, "", icon)));
        return INameDescriptionIcon::IsValid(&shown);
    };
    EXPECT_TRUE(isValid("Sword", "sword"));
    EXPECT_FALSE(isValid("Sword", ""));
    EXPECT_FALSE(isValid("", "sword"));
    EXPECT_FALSE(INameDescriptionIcon::IsValid(nullptr));
}

TEST(NameDescriptionIcon, FillsValuesIntoItsTexts) {
    auto presentable = std::make_shared<NameDescriptionIcon::Presentable>();
    presentable->mutable_name_localized()->set_translated("Level {0}");
    EXPECT_EQ(NameDescriptionIcon(presentable).Name(), "Level {0}");
    // The presentable is shared and changed between the checks. Without fields, `{0}` stayed in
    // the name as it was; with one field, it is replaced.
    presentable->mutable_formatting()->add_fields()->mutable_value()->set_number_value(5);
    EXPECT_EQ(NameDescriptionIcon(presentable).Name(), "Level 5");
    EXPECT_EQ(NameDescriptionIcon(presentable).Description(), "");
}

}  // namespace
}  // namespace platform
