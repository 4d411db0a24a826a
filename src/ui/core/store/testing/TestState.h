/*
 * Defines a small state for store tests, along with one action type per field, generated from a
 * pointer to that field. Dispatching such an action makes the matching reducer from CreateReducers
 * overwrite the field, and the selectors read four of the fields back.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/statestore/Reducers.h"
#include "platform/statestore/Selectors.h"
#include "ui/core/store/FightRecords.h"

namespace ui {

// The fixed underlying type makes the enum complete here, so it can be stored in an optional
// without its enumerators.
enum class PlayerPosition : int32_t;

struct NestedObjective {
    std::string Name;
    // Unset is a third case beside true and false.
    std::optional<bool> IsCompleted;
    std::optional<Objective> Obj;
};

struct TestMcGuffin {
    std::string Name;
    int64_t TestLong = 0;
};

/// A small state with fields of various types, for tests of stores.
struct TestState {
    std::vector<std::optional<PlayerPosition>> TestList;
    std::optional<uint32_t> TestUint;
    std::optional<int32_t> TestInt;
    std::optional<int64_t> TestLong;
    float TestFloat = 2.1f;
    std::vector<NestedObjective> NestedObjectiveList;
    std::optional<Objective> NullableObjective;
    std::vector<TestMcGuffin> TestLongList;
};

/// Sets a field.
template <auto Field>
struct SetTestField;
// Deduces the value type from the field pointer, so callers name just the field.
template <class T, T TestState::*Field>
struct SetTestField<Field> : platform::ReduxAction {
    // The default is an empty value, not the field's initial one: for TestFloat it is 0, not 2.1.
    explicit SetTestField(T value = {}) : Value(std::move(value)) {}
    T Value;
};
using SetTestUint = SetTestField<&TestState::TestUint>;
using SetTestInt = SetTestField<&TestState::TestInt>;
using SetTestLong = SetTestField<&TestState::TestLong>;
using SetTestFloat = SetTestField<&TestState::TestFloat>;
using SetTestList = SetTestField<&TestState::TestList>;
using SetNestedObjectiveList = SetTestField<&TestState::NestedObjectiveList>;
using SetNullableObjective = SetTestField<&TestState::NullableObjective>;
using SetTestLongList = SetTestField<&TestState::TestLongList>;

namespace TestReducers {
std::vector<platform::On<TestState>> CreateReducers();
}

namespace TestSelectors {
extern const platform::Selector<TestState, std::optional<uint32_t>> SelectTestUint;
extern const platform::Selector<TestState, std::optional<int32_t>> SelectTestInt;
extern const platform::Selector<TestState, float> SelectTestFloat;
extern const platform::Selector<TestState, std::optional<int64_t>> SelectTestLong;
}  // namespace TestSelectors

}  // namespace ui
