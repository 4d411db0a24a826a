/*
 * Builds the reducers and selectors of TestState from pointers to its fields. Each reducer reacts
 * to the action type of its own field, so two fields of the same type don't mix.
 */
#include "ui/core/store/testing/TestState.h"

namespace ui {
namespace {

template <auto Field>
platform::On<TestState> Set() {
    return platform::Reducers::On<SetTestField<Field>>(
        [](TestState& next, const SetTestField<Field>& action) { next.*Field = action.Value; });
}

template <class T>
platform::Selector<TestState, T> Of(T TestState::*field) {
    // The explicit return type hands out a reference to the field; a deduced one would copy it.
    return platform::Selectors::CreateSelector(
        [field](const TestState& state) -> const T& { return state.*field; });
}

}  // namespace

std::vector<platform::On<TestState>> TestReducers::CreateReducers() {
    // A field left out here would ignore its action, so a new field needs an entry.
    return {Set<&TestState::TestUint>(),          Set<&TestState::TestInt>(),
            Set<&TestState::TestLong>(),          Set<&TestState::TestFloat>(),
            Set<&TestState::TestList>(),          Set<&TestState::NestedObjectiveList>(),
            Set<&TestState::NullableObjective>(), Set<&TestState::TestLongList>()};
}

namespace TestSelectors {
const platform::Selector<TestState, std::optional<uint32_t>> SelectTestUint =
    Of(&TestState::TestUint);
const platform::Selector<TestState, std::optional<int32_t>> SelectTestInt = Of(&TestState::TestInt);
const platform::Selector<TestState, float> SelectTestFloat = Of(&TestState::TestFloat);
const platform::Selector<TestState, std::optional<int64_t>> SelectTestLong =
    Of(&TestState::TestLong);
}  // namespace TestSelectors

}  // namespace ui
