/*
 * Checks that ReactiveList publishes once per change and observes an item as long as it is listed,
 * and that Slice ignores null entries.
 */
#include "platform/containers/ReactiveList.h"

#include <gtest/gtest.h>

#include "platform/containers/Slice.h"

namespace platform {
namespace {

struct Item : IReactiveItem<int> {
    base::Observable<int> OnItemChanged() const override { return Changed; }
    base::Subject<int> Changed;
};

TEST(ReactiveList, PublishesEachChangeOnce) {
    ReactiveList<int> list;
    std::string log;
    auto subscription = list.OnChanged().Subscribe([&](const std::vector<int>& items) {
        for (const int item : items) {
            log += std::to_string(item);
        }
        log += " ";
    });
    // Publishes nothing, as the list is already empty. The space at the start of the log is the
    // empty list received on subscribing.
    list.Clear();
    list.AddRange({1, 2, 3});
    // Adds 4 only once, since each item is compared with the list as extended so far.
    list.Union({3, 4, 4});
    EXPECT_FALSE(list.Remove(5));
    list.Remove(2);
    list.Insert(0, 9);
    list.Set(1, 8);
    list.RemoveAt(3);
    EXPECT_THROW(list.RemoveAt(3), base::ArgumentError);
    EXPECT_THROW(list.Insert(4, 1), base::ArgumentError);
    list.Clear();
    EXPECT_EQ(log, " 123 1234 134 9134 9834 983  ");
}

TEST(ReactiveList, ObservesItsItemsUntilTheyAreRemoved) {
    ReactiveList<std::shared_ptr<Item>> list;
    const auto item = std::make_shared<Item>();
    int published = 0;
    list.AddRange({item, nullptr, item});
    auto subscription = list.OnChanged().Skip(1).Subscribe([&] { ++published; });
    item->Changed.OnNext(1);
    // One, though the item is listed twice: both entries share a subscription.
    EXPECT_EQ(published, 1);
    list.Remove(item);
    item->Changed.OnNext(2);
    // Removing one entry publishes once, and the other entry keeps the item observed, so its
    // change publishes again.
    EXPECT_EQ(published, 3);
    list.Remove(item);
    item->Changed.OnNext(3);
    EXPECT_EQ(published, 4);
}

TEST(Slice, CreatesTheListForItsFirstEntry) {
    std::optional<std::vector<const char*>> slice;
    Slice::Append(slice, nullptr);
    EXPECT_FALSE(slice);
    Slice::Append(slice, "a");
    EXPECT_EQ(Slice::Len(slice), 1);
}

}  // namespace
}  // namespace platform
