/*
 * Checks the container helpers and the factory, pool, singleton, subscription and observable
 * helpers by their visible results. Many callbacks write to a counter, sum or log, so one expected
 * value shows both how often a callback ran and what it received. Where a test keeps a
 * subscription in a local variable, the variables its callback captures are declared before it and
 * so outlive it.
 */
#include "base/Containers.h"

#include <gtest/gtest.h>

#include "base/DisposableCollection.h"
#include "base/Factory.h"
#include "base/ObservableExtensions.h"
#include "base/Pool.h"
#include "base/SingletonWithObservable.h"

namespace base {
namespace {

TEST(Factory, SortsByOrderThenByCaseInsensitiveName) {
    // Each function returns the position its entry should get. "First" comes last because its 5
    // outranks its name, and a case-sensitive sort would put "Beta" and "Gamma" before "alpha".
    const Factory<int (*)()> factory({{"First", [] { return 4; }, 5},
                                      {"Beta", [] { return 2; }},
                                      {"alpha", [] { return 1; }},
                                      {"Gamma", [] { return 3; }}});
    int expected = 0;
    for (const auto& entry : factory.Registered()) {
        EXPECT_EQ(entry.Create(), ++expected) << entry.Name;
    }
}

TEST(EraseBack, PutsTheLastItemInThePlaceOfTheErased) {
    std::vector<char> list{'a', 'b', 'c'};
    EXPECT_TRUE(EraseBack(list, 'a'));
    EXPECT_EQ(list, (std::vector{'c', 'b'}));
    // Now the erased item is itself the last one, so the swap changes nothing and only the removal
    // has an effect.
    EXPECT_TRUE(EraseBack(list, 'b'));
    EXPECT_FALSE(EraseBack(list, 'b'));
    EXPECT_EQ(list, std::vector{'c'});
}

TEST(Pool, ReusesTheObjectReturnedLast) {
    int made = 0;
    // The numbers tell the objects apart: `made` counts creations, and the last callback adds 10
    // to an object that is given back. Objects 1 and 2 exist before the first `Get`.
    Pool<std::unique_ptr<int>> pool(
        2, [&] { return std::make_unique<int>(++made); }, [](auto& value) { *value += 10; });
    auto second = pool.Get();
    EXPECT_EQ(*second, 2);
    {
        auto first = pool.GetDisposable();
        EXPECT_EQ(*first.Value(), 1);
        // Both initial objects are out, so a third is made. It is a plain `Get`, so it isn't given
        // back.
        EXPECT_EQ(*pool.Get(), 3);
        // The right side runs first, while object 1 is still out, so object 4 has to be made. Only
        // the assignment gives back 1, which becomes 11.
        first = pool.GetDisposable();
        EXPECT_EQ(*first.Value(), 4);
    }
    // The end of the block gave back 4 as 14, after 11, so 14 comes out first.
    EXPECT_EQ(*pool.Get(), 14);
    EXPECT_EQ(*pool.Get(), 11);
}

TEST(DisposableCollection, HoldsOtherResourcesToo) {
    const auto resource = std::make_shared<int>();
    DisposableCollection held;
    // The template overload of `Add` takes this copy and holds it in a subscription, so the count
    // stays at 2 until `Clear` ends that subscription.
    held.Add(resource);
    EXPECT_EQ(resource.use_count(), 2);
    held.Clear();
    EXPECT_EQ(resource.use_count(), 1);
}

class Screen : public SingletonWithObservable<Screen, int> {
public:
    explicit Screen(int size) : Size(size) {}
    ~Screen() override { ++Destroyed; }
    const int Size;
    // Static, so that it can still be read when the instances are gone.
    static inline int Destroyed = 0;
};

TEST(SingletonWithObservable, PublishesOnlyTheCurrentInstance) {
    const auto creator = [](int size) { return std::make_shared<Screen>(size); };
    std::string log;
    auto subscription = Screen::AsObservable().Subscribe(
        [&](const auto& screen) { log += screen ? std::to_string(screen->Size) : "-"; });
    EXPECT_THROW(Screen::Instance(), Screen::NotInitialized);
    // Subscribing before there is an instance must not log a "-".
    EXPECT_EQ(log, "");

    const auto first = std::make_shared<Screen>(1);
    // This creator ignores its argument and returns the screen of size 1, so "1" is logged.
    Screen::Initialize(0, [&](int) { return first; });
    Screen::Initialize(2, creator);
    // The first screen has already been replaced. Disposing it must neither remove the second nor
    // log a "-".
    first->Dispose();
    EXPECT_EQ(Screen::Instance().Size, 2);
    Screen::Instance().Dispose();
    EXPECT_FALSE(Screen::IsInitialized());
    // Only the second screen is gone, as the local `first` still owns the other.
    EXPECT_EQ(Screen::Destroyed, 1);
    EXPECT_EQ(log, "12-");
}

TEST(ObservableExtensions, ObserveChangesYieldsTheObjectWithoutKeepingIt) {
    BehaviorSubject<int> level(1);
    Subject<std::string> name;
    auto object = std::make_shared<int>(7);
    int received = 0;
    auto subscription = ObserveChanges(object, level, name).Subscribe([&](const auto& changed) {
        received += *changed;
    });
    name.OnNext("x");
    // Two notifications of 7 have arrived, although `OnNext` was called once: the other came on
    // subscribing.
    EXPECT_EQ(received, 14);
    // This releases the only owner, so the next change has no object to deliver and the sum stays
    // at 14.
    object = nullptr;
    name.OnNext("y");
    EXPECT_EQ(received, 14);
}

TEST(ObservableExtensions, GetOrAddPublishesTheMapOnlyWhenItGrows) {
    using Map = ConcurrentMap<std::string, int>;
    BehaviorSubject<std::shared_ptr<Map>> subject;
    const auto add = [&](const char* key, int value) {
        return GetOrAdd(subject, key, [&](const std::string&) { return value; });
    };
    // The subject still holds a null map, to which nothing can be added.
    EXPECT_THROW(add("a", 1), InvalidOperationError);
    subject.OnNext(std::make_shared<Map>());
    int published = 0;
    auto subscription =
        subject.Skip(1).Subscribe([&](const auto& map) { published += map->Count(); });
    EXPECT_EQ(add("a", 1), 1);
    EXPECT_EQ(add("a", 2), 1);
    // A second publication would have added the map's count of 1 again and given 2.
    EXPECT_EQ(published, 1);
}

TEST(ObservableExtensions, UpsertAndRemovePublishACopyIfSomethingChanged) {
    BehaviorSubject<std::map<int, std::string>> subject;
    std::vector<std::map<int, std::string>> published;
    auto subscription = subject.Subscribe([&](const auto& map) { published.push_back(map); });
    EXPECT_TRUE(Upsert(subject, 1, "a"));
    EXPECT_FALSE(Upsert(subject, 1, "a"));
    EXPECT_TRUE(Upsert(subject, 1, "b"));
    EXPECT_FALSE(Remove(subject, 2));
    EXPECT_TRUE(Remove(subject, 1));
    // The first map is the initial empty one. The repeated "a" and the removal of the absent key 2
    // leave no entry.
    EXPECT_EQ(published, (decltype(published){{}, {{1, "a"}}, {{1, "b"}}, {}}));
}

TEST(ObservableExtensions, SelectSwitchOrYieldsTheDefaultForNull) {
    std::string log;
    auto subscription = SelectSwitchOr(
                            Merge(Return(1), Return(2)),
                            [](int i) { return i == 1 ? Observable<int>() : Return(i); }, 7)
                            .Subscribe([&](int i) { log += std::to_string(i); });
    // For 1 the function returns a null observable, which is replaced by the default 7; 2 passes
    // through.
    EXPECT_EQ(log, "72");
}

TEST(ObservableExtensions, SelectManyNotNullSkipsNull) {
    int sum = 0;
    const int one = 1;
    SelectManyNotNull(Merge(Return<const int*>(nullptr), Return(&one)), [](const int* i) {
        return Merge(Return(*i), Return(10));
    }).Subscribe([&](int i) {
          sum += i;
      }).Keep();
    // The null pointer never reaches the lambda, which would dereference it. The other gives 1 +
    // 10.
    EXPECT_EQ(sum, 11);
}

TEST(ObservableExtensions, FollowCollections) {
    BehaviorSubject<int> subjects[] = {BehaviorSubject(0), BehaviorSubject(1)};
    int received = 0;
    auto subscription =
        ObserveCollection(std::vector{1, 0, 1}, [&](int i) {
            return subjects[i];
        }).Subscribe([&](const std::vector<int>& items) { received += items.size(); });
    subjects[1].OnNext(2);
    EXPECT_EQ(received, 15);

    std::vector<int> flat;
    auto flattened = FlattenToList(Return(std::vector<std::vector<int>>{{1, 2}, {}, {3}}))
                         .Subscribe([&](const std::vector<int>& list) { flat = list; });
    EXPECT_EQ(flat, (std::vector{1, 2, 3}));
}

TEST(Containers, PickAndGroupByKey) {
    const std::map<std::string, int> map = {{"a", 1}, {"b", 2}, {"c", 3}};
    // "x" is not in the map and "b" is repeated: the list of values repeats 2, while the subset
    // holds "b" once.
    const std::vector<std::string> keys = {"b", "x", "a", "b"};
    EXPECT_EQ(GetValuesForKeys(map, keys), (std::vector{2, 1, 2}));
    EXPECT_EQ(GetSubset(map, keys), (std::map<std::string, int>{{"a", 1}, {"b", 2}}));
    const std::vector<std::pair<int, char>> pairs = {{2, 'a'}, {1, 'b'}, {2, 'c'}};
    EXPECT_EQ(GroupByKey(pairs), (std::map<int, std::vector<char>>{{1, {'b'}}, {2, {'a', 'c'}}}));
}

TEST(Containers, ChunkPutsTheRemainderIntoTheLastChunk) {
    const std::vector<int> list = {1, 2, 3, 4, 5};
    // The sizes cover a remainder, an exact fit and the largest `size_t`. `Chunk` advances by the
    // length of the chunk it has just made, so even `SIZE_MAX` can't overflow the start.
    const std::pair<size_t, std::vector<std::vector<int>>> cases[] = {
        {2, {{1, 2}, {3, 4}, {5}}}, {5, {{1, 2, 3, 4, 5}}}, {SIZE_MAX, {{1, 2, 3, 4, 5}}}};
    for (const auto& [size, expected] : cases) {
        std::vector<std::vector<int>> chunks;
        for (const auto chunk : Chunk(list, size)) {
            // The chunks are views of `list`, so they are copied into vectors to be comparable
            // with the expected ones.
            chunks.emplace_back(chunk.begin(), chunk.end());
        }
        EXPECT_EQ(chunks, expected);
    }
    // Empty input gives no chunks, not one empty chunk.
    EXPECT_TRUE(Chunk(std::span<const int>(), 3).empty());
    EXPECT_THROW(Chunk(list, 0), ArgumentError);
}

}  // namespace
}  // namespace base
