/*
 * Tests the store, lenses, selectors, entity connectors and change streams on one small state with
 * a counter, a settings object and two collections. Most tests append every published value to a
 * string and compare it at the end, so the expected text fixes the number and the order of the
 * publications as well as their values. The reducers and connectors at the top are shared, whereas
 * the stores are created by each test.
 */
#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "platform/statestore/ManagerWithStore.h"
#include "platform/statestore/StandardEntityConnector.h"
#include "platform/statestore/StateLens.h"
#include "platform/statestore/WithChanges.h"

namespace platform {
namespace {

struct Settings {
    int Volume = 5;
    // Comparison by value lets the lens recognize a newly made but equal settings object.
    bool operator==(const Settings&) const = default;
};

struct Hero {
    std::string Id;
    int Level = 1;
};

struct Gear {
    std::string Id;
};

struct State {
    int Count = 0;
    // Each default-constructed state gets its own settings object. The type is qualified because
    // the member hides its name.
    std::shared_ptr<const Settings> Settings = std::make_shared<platform::Settings>();
    EntityState<std::string, Hero> Heroes;
    EntityState<std::string, Gear> Gears;

    // Compares the settings by pointer, so two default states are not equal.
    bool operator==(const State&) const = default;
};

struct Add : ReduxAction {
    explicit Add(int amount) : Amount(amount) {}
    int Amount;
};
// Has a class of its own but no reducer, which shows that reducers of a base class are not
// applied.
struct AddTwice : Add {
    using Add::Add;
};
struct Clear : ReduxAction {};
struct SetVolume : ReduxAction {
    explicit SetVolume(int volume) : Volume(volume) {}
    int Volume;
};

// Covers both forms of a reducer: one that reads the action, and one for several classes that
// ignores it. SetVolume resets the count here, which the test of the effects relies on.
std::vector<On<State>> CountReducers() {
    return {Reducers::On<Add>([](State& next, const Add& action) { next.Count += action.Amount; }),
            Reducers::On<Clear, SetVolume>([](State& next) { next.Count = 0; })};
}

StandardEntityConnector<State, Hero> Heroes(&State::Heroes,
                                            [](const Hero& hero) { return hero.Id; });
StandardEntityConnector<State, Gear> Gears(&State::Gears, [](const Gear& gear) { return gear.Id; });
using HeroActions = StandardEntityConnector<State, Hero>;

// Every call makes a new object, so two heroes with the same id are still different pointers.
EntityPtr<Hero> MakeHero(std::string id, int level = 1) {
    return std::make_shared<const Hero>(Hero{std::move(id), level});
}

// Shows a null entity as "-", which makes ids that were not found visible.
std::string Ids(const std::vector<EntityPtr<Hero>>& heroes) {
    std::string ids;
    for (const auto& hero : heroes) {
        ids += hero ? hero->Id : "-";
    }
    return ids;
}

// The start gives "0e" and Add(1) gives "1o". AddTwice and the null action publish nothing. Add(2)
// makes the count 3, which is still odd, so only "3" is added, and Clear ends with "0e".
TEST(ReduxStore, ReducesByExactClassAndPublishesOnlyChanges) {
    ReduxStore<State> store(CountReducers());
    std::string log;
    auto whole =
        store.Select().Subscribe([&](const auto& state) { log += std::to_string(state->Count); });
    auto projected =
        store.Select([](const State& state) { return state.Count % 2; }).Subscribe([&](int odd) {
            log += odd ? "o" : "e";
        });
    store.Dispatch(Add(1));
    store.Dispatch(AddTwice(1));
    store.Dispatch(nullptr);
    store.Dispatch(Add(2));
    store.Dispatch(Clear());
    EXPECT_EQ(log, "0e1o30e");
}

// The nested Add(2) changes the state at once, hence "[3]", but it is announced only after both
// observers have seen Add(1). That gives "1[3]." and then "2.", and Clear adds the last dot.
TEST(ReduxStore, AnnouncesActionsInTheOrderOfTheirDispatch) {
    ReduxStore<State> store(CountReducers());
    std::string log;
    auto first = store.ObserveAction<Add>().Subscribe([&](const Add& add) {
        log += std::to_string(add.Amount);
        if (add.Amount == 1) {
            store.Dispatch(Add(2));
            log += "[" + std::to_string(store.State()->Count) + "]";
        }
    });
    auto second = store.ObserveAction().Subscribe([&](const ActionPtr&) { log += "."; });
    store.Dispatch(Add(1));
    store.Dispatch(Clear());
    EXPECT_EQ(log, "1[3].2..");
}

// For Add(-1) the counting reducer alone would give 0. As the other one throws, the whole dispatch
// is dropped and the count stays 1.
TEST(ReduxStore, AFailedReducerDoesNotChangeTheState) {
    ReduxStore<State> store(CountReducers());
    store.AddReducers({Reducers::On<Add>([](State&, const Add& action) {
        if (action.Amount < 0) {
            throw base::ArgumentError("negative");
        }
    })});
    store.Dispatch(Add(1));
    EXPECT_THROW(store.Dispatch(Add(-1)), base::ArgumentError);
    EXPECT_EQ(store.State()->Count, 1);
}

TEST(ReduxStore, SupportsUndoAndRedo) {
    // The last argument turns on the history, without which Undo throws, as the end of the test
    // shows.
    ReduxStore<State> store(CountReducers(), std::make_shared<const State>(), true);
    std::string announced, can;
    auto actions =
        store.ObserveAction(ActionOriginFilter::All).Subscribe([&] { announced += "a"; });
    auto canUndo =
        store.ObserveCanUndo().Subscribe([&](bool possible) { can += possible ? "+" : "-"; });
    EXPECT_FALSE(store.Undo());
    // The count goes through 1, 3 and 7. Two undos lead back to 1, and the redo leads to 3.
    for (const int amount : {1, 2, 4}) {
        store.Dispatch(Add(amount));
    }
    EXPECT_TRUE(store.Undo());
    EXPECT_TRUE(store.Undo());
    EXPECT_EQ(store.State()->Count, 1);
    EXPECT_TRUE(store.Redo());
    EXPECT_EQ(store.State()->Count, 3);
    // Index 0 is the newest step: before the count was 3 it was 1. Add(4) is the one action left
    // to redo.
    EXPECT_EQ(store.GetHistory().PreviousStates[0].PreviousState->Count, 1);
    EXPECT_EQ(store.GetHistory().FutureActions.size(), 1);
    // A new action discards what could have been redone.
    store.Dispatch(Clear());
    EXPECT_FALSE(store.CanRedo());
    store.Reset();
    EXPECT_FALSE(store.CanUndo());
    EXPECT_EQ(announced, "aaaaa");
    // Only changes are published: "-" at first, "+" with the first Add and "-" after Reset. The
    // two undos publish nothing, since Add(1) could still be undone.
    EXPECT_EQ(can, "-+-");
    EXPECT_THROW(ReduxStore<State>({}).Undo(), base::InvalidOperationError);
}

// Each SetVolume first resets the count to 0, then the effect adds the volume. The error for -1
// must not end the effect, or the last count would be 0 instead of 4. The second, empty effect
// checks that one without a function is accepted.
TEST(ReduxStore, EffectsDispatchActionsAndSurviveErrors) {
    ReduxStore<State> store(CountReducers());
    store.RegisterEffects({{[](ReduxStore<State>& from) {
                                return from.ObserveAction<SetVolume>().Select(
                                    [](const SetVolume& action) {
                                        if (action.Volume < 0) {
                                            throw base::ArgumentError("negative");
                                        }
                                        return ActionPtr(std::make_shared<Add>(action.Volume));
                                    });
                            },
                            true},
                           {}});
    store.Dispatch(SetVolume(3));
    store.Dispatch(SetVolume(-1));
    store.Dispatch(SetVolume(4));
    EXPECT_EQ(store.State()->Count, 4);
}

TEST(StateLens, ChangesAPartAndLeavesTheRestAlone) {
    auto lens = Reducers::CreateSubReducers(&State::Settings);
    lens.On<SetVolume>(
        [](Settings& next, const SetVolume& action) { next.Volume = action.Volume; });
    const auto reduce = lens.ToList()[0].Reduce;
    const auto state = std::make_shared<const State>();
    // Compares pointers: an equal volume must return the very same state.
    EXPECT_EQ(reduce(state, SetVolume(5)), state);
    const auto louder = reduce(state, SetVolume(6));
    EXPECT_EQ(louder->Settings->Volume, 6);
    EXPECT_EQ(louder->Heroes, state->Heroes);
    // The old state must keep its volume, as the reducer may change only a copy.
    EXPECT_EQ(state->Settings->Volume, 5);
}

TEST(Selectors, ComputeOnlyWhatChanged) {
    int computed = 0;
    const auto count = Selectors::CreateSelector([](const State& state) { return state.Count; });
    const auto settings =
        Selectors::CreateSelector([](const State& state) -> const auto& { return state.Settings; });
    // Counts its runs to tell a recomputation from a publication.
    const auto text = Selectors::CreateSelector(count, settings, [&](int n, const auto& s) {
        ++computed;
        return std::to_string(n) + "/" + std::to_string(s->Volume);
    });
    // The last parameter is given with each call of Apply, so '!' turns "1/5" into "1/5!".
    const auto length = Selectors::CreateSelectorWithProps<char>(
        text, count, [](const std::string& t, int, char end) { return t + end; });
    const auto both = Selectors::CombineSelectors(count, text);

    base::BehaviorSubject<std::shared_ptr<const State>> states(std::make_shared<const State>());
    std::string log;
    const auto write = [&](const std::string& value) { log += value + " "; };
    auto subscription = text.Apply(states).Subscribe(write);
    EXPECT_EQ(computed, 1);
    // The new state has another settings object with the same content. The text is computed again,
    // but the result is still "0/5" and isn't published.
    states.OnNext(std::make_shared<const State>());
    EXPECT_EQ(computed, 2) << "the settings object has changed";
    State next = *states.Value();
    // Changes a part that the selector doesn't read. The copied state shares the settings pointer,
    // so nothing is computed.
    next.Heroes = EntityState<std::string, Hero>({"a"}, {MakeHero("a")});
    states.OnNext(std::make_shared<const State>(next));
    EXPECT_EQ(computed, 2);
    next.Count = 1;
    states.OnNext(std::make_shared<const State>(next));
    EXPECT_EQ(log, "0/5 1/5 ");

    EXPECT_EQ(length.Apply(next, '!'), "1/5!");
    EXPECT_EQ(both.Apply(next), std::tuple(1, "1/5"));
    // Treats counts with the same tens as equal. After the first 1, the value 3 is dropped, 10 is
    // published, 19 is dropped and 1 is published. The text is subscribed earlier, so it comes
    // first for each state.
    auto compared = count.WithComparer([](int a, int b) { return a / 10 == b / 10; })
                        .Apply(states)
                        .Subscribe([&](int n) { log += std::to_string(n) + ";"; });
    for (const int n : {3, 10, 19, 1}) {
        next.Count = n;
        states.OnNext(std::make_shared<const State>(next));
    }
    EXPECT_TRUE(log.ends_with("1;3/5 10/5 10;19/5 1/5 1;")) << log;
}

TEST(StandardEntityConnector, KeepsTheOrderAndChangesOnlyItsOwnCollection) {
    auto reducers = Reducers::CombineReducers(Heroes.CreateReducers(), Gears.CreateReducers());
    ReduxStore<State> store(reducers);
    store.Dispatch(
        StandardEntityConnector<State, Gear>::AddAll({std::make_shared<const Gear>(Gear{"g"})}));
    const auto gears = store.State()->Gears;
    const auto after = [&](const auto& action) {
        store.Dispatch(action);
        return Ids(store.State()->Heroes.Entities());
    };
    const auto a = MakeHero("a"), b = MakeHero("b"), c = MakeHero("c");
    EXPECT_EQ(after(HeroActions::AddAll({MakeHero("x")})), "x");
    EXPECT_EQ(after(HeroActions::AddAll({a, b, c})), "abc");
    // An upserted entity moves to the end, also if it replaces one with the same id: "abc" becomes
    // "acb", and then d and a make it "cbda".
    EXPECT_EQ(after(HeroActions::UpsertOne(MakeHero("b", 2))), "acb");
    EXPECT_EQ(after(HeroActions::UpsertMany({MakeHero("d"), a})), "cbda");
    // The unknown id "z" is ignored. The type is spelled out because RemoveMany also accepts a
    // list of entities.
    EXPECT_EQ(after(HeroActions::RemoveMany(std::vector<std::string>{"b", "z"})), "cda");
    EXPECT_EQ(after(HeroActions::RemoveOne(c)), "da");
    const auto state = store.State();
    EXPECT_EQ(after(HeroActions::UpsertOne()), "da");
    EXPECT_EQ(after(HeroActions::RemoveOne("z")), "da");
    // Compares the pointers, so both actions without effect must have returned the same root.
    EXPECT_EQ(store.State(), state);
    // Two entities with the same key are rejected, and the state is kept.
    EXPECT_THROW(store.Dispatch(HeroActions::AddAll({a, a})), base::ArgumentError);
    EXPECT_EQ(after(HeroActions::RemoveAll()), "");
    EXPECT_EQ(store.State()->Gears, gears);
}

TEST(EntityAdapter, UpdatesEntitiesWithAFunction) {
    const auto adapter =
        EntityAdapter<std::string, Hero>::Create([](const Hero& hero) { return hero.Id; });
    // The function receives the existing hero, so level 7 survives although only the id is set.
    // For the unknown key "c" it gets a new hero and has to set the id itself.
    auto state = adapter.AddAll({MakeHero("a", 7), MakeHero("b")});
    state = adapter.UpsertOne(
        "a", [](Hero& hero) { hero.Id = "a"; }, state);
    state = adapter.UpsertOne(
        "c", [](Hero& hero) { hero.Id = "c"; }, state);
    EXPECT_EQ(Ids(state.Entities()), "bac");
    EXPECT_EQ(state.Find("a")->Level, 7);
}

TEST(EntitySelectors, DoNotPublishAChangedOrder) {
    ReduxStore<State> store(Heroes.CreateReducers());
    const StoreSelectOptions here{.OnCurrentThread = true};
    std::string ids, found, strong;
    auto subscriptions =
        std::tuple(store.Select(Heroes.SelectIds, here).Subscribe([&](const auto& all) {
            ids += std::to_string(all.size());
        }),
                   store.Select(Heroes.SelectEntitiesByIds, {"b", "z"}, here)
                       .Subscribe([&](const auto& heroes) { found += Ids(heroes) + " "; }),
                   Heroes
                       .GetEntitiesFilteredBy<int>(
                           store, base::Merge(base::Return(5), base::Return(2)),
                           [](const Hero& hero, int level) { return hero.Level >= level; })
                       .Subscribe([&](const auto& heroes) { strong += Ids(heroes) + " "; }));
    const auto a = MakeHero("a", 3), b = MakeHero("b");
    store.Dispatch(HeroActions::AddAll({a, b}));
    // Only the order differs from the previous list, so none of the three streams publishes.
    store.Dispatch(HeroActions::AddAll({b, a}));
    store.Dispatch(HeroActions::AddAll({a}));
    // The filtered selection is made without the option for the current thread, so the pending
    // work of the main thread has to run before `strong` is checked.
    base::MainThread::Pump();
    EXPECT_EQ(ids, "021");
    EXPECT_EQ(found, "-- b- -- ");
    // Filter 2 has replaced filter 5. Hero a with level 3 passes it and b with level 1 doesn't, so
    // an empty list is followed by "a".
    EXPECT_EQ(strong, " a ");
}

struct Mission : IWithChanges<Mission>, std::enable_shared_from_this<Mission> {
    base::Observable<std::shared_ptr<const Mission>> Changed() const override {
        // `shared_from_this` requires that a shared pointer owns the mission.
        return Steps.Select([this](int) { return shared_from_this(); });
    }
    base::BehaviorSubject<int> Steps;
};

TEST(WithChanges, FollowsOnlyTheItemsOfTheNewestList) {
    using Missions = std::vector<std::shared_ptr<const Mission>>;
    const auto a = std::make_shared<const Mission>(), b = std::make_shared<const Mission>();
    base::Subject<Missions> lists;
    std::string log;
    auto subscription =
        WithChanges::IncludeChanges(base::Observable<Missions>(lists))
            .Subscribe([&](const Missions& list) { log += std::to_string(list.size()); });
    // Both missions publish at once, so the list of three arrives twice; the null entry is skipped
    // but stays in the list.
    lists.OnNext({a, nullptr, b});
    b->Steps.OnNext(1);
    lists.OnNext({a});
    // Adds nothing to the log, because b isn't in the newest list.
    b->Steps.OnNext(2);
    a->Steps.OnNext(2);
    EXPECT_EQ(log, "33311");
}

struct Tutorial : ManagerWithStore<Tutorial, State> {};

TEST(ManagerWithStore, SelectsFromTheNewestStore) {
    std::string log;
    const auto count = Selectors::CreateSelector([](const State& state) { return state.Count; });
    // Subscribes before any store exists. The first store then yields 0 and 3, and the second one
    // takes over with 7.
    auto subscription = Tutorial::Select(count, {.OnCurrentThread = true}).Subscribe([&](int n) {
        log += std::to_string(n);
    });
    Tutorial::Initialize(CountReducers(), std::make_shared<const State>()).Store->Dispatch(Add(3));
    Tutorial::Initialize(CountReducers(), std::make_shared<const State>(State{.Count = 7}));
    EXPECT_EQ(log, "037");
    // Ends the subscription before the shared instance is disposed of, so that nothing is left
    // over for other tests.
    subscription.End();
    Tutorial::Instance().Dispose();
}

}  // namespace
}  // namespace platform
