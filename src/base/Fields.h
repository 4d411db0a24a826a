/*
 * Builds a constant `TypeInfo` for each supported C++ type at compile time, so that ordinary
 * functions can handle values through a pointer and a description. `TypeOf` selects the matching
 * specialization of `TypeInfoOf`. A record's description comes from the static members that the
 * `FIELDS` macros generate, while lists, optionals and pointers refer to the description of their
 * element, so descriptions nest like the types themselves. Operations that depend on the C++ type,
 * such as reaching an element or resizing, are stored as captureless lambdas.
 */
#pragma once

#include <array>
#include <concepts>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/TypeInfo.h"

/// Declares the fields of a record. Hashing, text dumps, JSON, reference traversal and data binding
/// all use this one list, at run time and without template code for each record:
///
///     struct WaitState {
///         FP Time;
///         QBoolean Skipped;
///         FIELDS(WaitState, Time, Skipped)
///     };
///
/// A derived record lists only its own fields: `FIELDS_DERIVED(Self, Parent, ...)`. A class whose
/// objects are held by pointers to their root class uses `OBJECT_FIELDS(Self, Parent, ...)`; see
/// `IsObject`. To read older content, declare the former names of fields with
/// `FORMER_FIELDS({"OldName", "Name"}, ...)`. To name the values of an enumeration, write
/// `ENUM_NAMES(AttackType, None, Light, Heavy)` right after it.
///
/// A field may be a bool, a number, an enumeration, an `FP`, a string or a record, or a vector,
/// array, optional or unique_ptr of these. Specialize `base::TypeInfoOf` to support another type.
namespace base {

// Has no general definition, so a field of an unsupported type is a compile error instead of a
// wrong description.
template <class T>
struct TypeInfoOf;
template <class T>
inline constexpr const TypeInfo* TypeOf = &TypeInfoOf<T>::Value;

template <class T>
uint64_t HashOf(const T& value) {
    // With two arguments the call goes to the untyped overload, so each type adds only this thin
    // wrapper.
    return HashOf(*TypeOf<T>, &value);
}
template <class T>
std::string TextOf(const T& value) {
    return TextOf(*TypeOf<T>, &value);
}

// Inherited members count as well: a derived class without a list of its own is described with its
// parent's name and fields.
template <class T>
concept HasFields = requires {
    T::Fields();
};

/// A class hierarchy whose objects know their own class. The root class has `virtual const
/// TypeInfo& Class() const` and `static std::unique_ptr<Root> Make(std::string_view className)`,
/// which returns null for an unknown name.
template <class T>
concept IsObject = requires(const T& object, std::string_view name) {
    { object.Class() } -> std::same_as<const TypeInfo&>;
    // Only checks that the call compiles. `TypeInfoOf<std::unique_ptr<E>>` also relies on the
    // result having `get` and `release`.
    T::Make(name);
};

template <class T>
requires std::is_arithmetic_v<T>
struct TypeInfoOf<T> {
    // `bool` is tested first, as it would otherwise pass for an integer. Floating-point types
    // aren't plain: 0.0 and -0.0 are equal but have different bytes.
    static constexpr TypeInfo Value{.Kind = std::same_as<T, bool> ? TypeInfo::Kinds::Bool
                                            : std::is_floating_point_v<T>
                                                ? TypeInfo::Kinds::Real
                                                : TypeInfo::Kinds::Integer,
                                    .IsSigned = std::is_signed_v<T>,
                                    .IsPlain = std::is_integral_v<T>,
                                    .Size = sizeof(T)};
};

template <class T>
requires std::is_enum_v<T>
struct TypeInfoOf<T> {
    static constexpr TypeInfo Make() {
        TypeInfo info{.Kind = TypeInfo::Kinds::Enum,
                      .IsSigned = std::is_signed_v<std::underlying_type_t<T>>,
                      .IsPlain = true,
                      .Size = sizeof(T)};
        // The names are found by argument-dependent lookup. They must be declared before the
        // enumeration's description is first used, or else `Values` isn't set.
        if constexpr (requires { EnumNamesOf(T{}); }) {
            info.Values = [] { return EnumNamesOf(T{}); };
        }
        return info;
    }
    static constexpr TypeInfo Value = Make();
};

template <HasFields T>
struct TypeInfoOf<T> {
    static constexpr TypeInfo Make() {
        // A record is plain only if equal values have equal bytes. An `int32_t` followed by an
        // `FP` qualifies, as there is no padding; a `bool` followed by an `int32_t` doesn't, nor
        // does a record with a float or a string. Plain records are hashed as a whole, so members
        // missing from the list count too.
        TypeInfo info{.Kind = TypeInfo::Kinds::Record,
                      .IsPlain = std::has_unique_object_representations_v<T>,
                      .Size = sizeof(T),
                      .Name = T::kTypeName,
                      .Fields = &T::Fields};
        if constexpr (requires { T::FormerFields(); }) info.FormerNames = &T::FormerFields;
        using Parent = typename T::FieldsParent;
        if constexpr (!std::is_void_v<Parent>) {
            // The parent's field offsets are applied to a pointer to the derived object. If only
            // the derived class had virtual functions, its hidden pointer could shift the parent
            // and make these offsets wrong.
            static_assert(
                std::is_polymorphic_v<T> == std::is_polymorphic_v<Parent>,
                "the parent of a polymorphic class must be polymorphic, so that it is at offset 0");
            info.Parent = TypeOf<Parent>;
        }
        return info;
    }
    static constexpr TypeInfo Value = Make();
};

template <>
struct TypeInfoOf<std::string> {
    static constexpr TypeInfo Value{
        .Kind = TypeInfo::Kinds::Text,
        .Size = sizeof(std::string),
        .GetText = [](const void* value) { return *static_cast<const std::string*>(value); },
        .SetText =
            [](void* value, std::string_view text) {
                *static_cast<std::string*>(value) = text;
                return true;
            }};
};

// Shared by `std::array` and built-in arrays, whose elements lie side by side from the start of
// the object: 16 bytes of `int32_t` make 4 elements. There is no `Resize`, because the length is
// part of the type.
template <class T, class E>
struct FixedListInfo {
    static constexpr TypeInfo Value{
        .Kind = TypeInfo::Kinds::List,
        .IsPlain = TypeOf<E>->IsPlain,
        .Size = sizeof(T),
        .Element = TypeOf<E>,
        .Count = [](const void*) { return sizeof(T) / sizeof(E); },
        .At = [](void* list, size_t index) -> void* { return static_cast<E*>(list) + index; }};
};
template <class E, size_t N>
struct TypeInfoOf<std::array<E, N>> : FixedListInfo<std::array<E, N>, E> {};
template <class E, size_t N>
struct TypeInfoOf<E[N]> : FixedListInfo<E[N], E> {};

template <class E>
struct TypeInfoOf<std::vector<E>> {
    using List = std::vector<E>;
    // A pointer from `At` is valid only until the vector is resized, and the index must be less
    // than `Count`. `std::vector<bool>` doesn't compile here, since its elements have no
    // addresses.
    static constexpr TypeInfo Value{
        .Kind = TypeInfo::Kinds::List,
        .Size = sizeof(List),
        .Element = TypeOf<E>,
        .Count = [](const void* list) { return static_cast<const List*>(list)->size(); },
        .At = [](void* list, size_t index) -> void* { return &(*static_cast<List*>(list))[index]; },
        .Resize = [](void* list, size_t count) { static_cast<List*>(list)->resize(count); }};
};

template <class E>
struct TypeInfoOf<std::optional<E>> {
    using Optional = std::optional<E>;
    // Treated as a list of at most one element. `At` requires a value, so callers check `Count`
    // first.
    static constexpr TypeInfo Value{
        .Kind = TypeInfo::Kinds::Optional,
        .Size = sizeof(Optional),
        .Element = TypeOf<E>,
        .Count = [](const void* value) -> size_t {
            return static_cast<const Optional*>(value)->has_value();
        },
        .At = [](void* value, size_t) -> void* { return &**static_cast<Optional*>(value); },
        .Resize =
            [](void* value, size_t count) {
                auto& optional = *static_cast<Optional*>(value);
                // A value that is already there is kept, not replaced by a default one.
                if (count && !optional) optional.emplace();
                if (!count) optional.reset();
            }};
};

template <class E>
struct TypeInfoOf<std::unique_ptr<E>> {
    using Pointer = std::unique_ptr<E>;
    static constexpr TypeInfo Make() {
        TypeInfo info{
            .Kind = TypeInfo::Kinds::Optional,
            .Size = sizeof(Pointer),
            .Element = TypeOf<E>,
            .Count = [](const void* value) -> size_t {
                return *static_cast<const Pointer*>(value) != nullptr;
            },
            .At = [](void* value, size_t) -> void* { return static_cast<Pointer*>(value)->get(); },
            .Resize =
                [](void* value, size_t count) {
                    auto& pointer = *static_cast<Pointer*>(value);
                    // Abstract classes can't be default-constructed. For them a count of 1 leaves
                    // a null pointer null, and objects come from `Make` instead.
                    if constexpr (std::is_default_constructible_v<E>) {
                        if (count && !pointer) pointer = std::make_unique<E>();
                    }
                    if (!count) pointer.reset();
                }};
        if constexpr (IsObject<E>) {
            // Dereferences the pointer, so it must not be null.
            info.ClassOf = [](const void* value) -> const TypeInfo& {
                return (*static_cast<const Pointer*>(value))->Class();
            };
            info.Make = [](void* value, std::string_view className) {
                auto made = E::Make(className);
                // `E` may be a subclass of the root that `Make` returns. An object of a class that
                // isn't an `E` gives null here and is destroyed with `made`; an unknown name gives
                // null as well.
                auto* fitting = dynamic_cast<E*>(made.get());
                // Ownership must leave `made` before the other pointer takes it, or the object
                // would be deleted twice.
                if (fitting) made.release();
                // The previous object is destroyed even if no new one fits, which leaves the
                // pointer null.
                static_cast<Pointer*>(value)->reset(fitting);
                return fitting != nullptr;
            };
        }
        return info;
    }
    static constexpr TypeInfo Value = Make();
};

}  // namespace base

// The implementation of the macros.

// FIELDS_EACH(item, a, b, ...) expands to item(a) item(b) ..., eight per scan and up to eighty.
#define FIELDS_EACH(item, ...) FIELDS_SCAN(FIELDS_SCAN(FIELDS_SCAN(FIELDS_1(item, __VA_ARGS__))))
// Each level of nesting makes the preprocessor scan the text again, and each further scan can
// release the next eight items. Longer lists need more levels.
#define FIELDS_SCAN(...) FIELDS_RESCAN(FIELDS_RESCAN(FIELDS_RESCAN(__VA_ARGS__)))
#define FIELDS_RESCAN(...) __VA_ARGS__
// `__VA_OPT__` ends the chain as soon as no arguments are left, so no empty item is produced.
#define FIELDS_1(item, first, ...) item(first) __VA_OPT__(FIELDS_2(item, __VA_ARGS__))
#define FIELDS_2(item, first, ...) item(first) __VA_OPT__(FIELDS_3(item, __VA_ARGS__))
#define FIELDS_3(item, first, ...) item(first) __VA_OPT__(FIELDS_4(item, __VA_ARGS__))
#define FIELDS_4(item, first, ...) item(first) __VA_OPT__(FIELDS_5(item, __VA_ARGS__))
#define FIELDS_5(item, first, ...) item(first) __VA_OPT__(FIELDS_6(item, __VA_ARGS__))
#define FIELDS_6(item, first, ...) item(first) __VA_OPT__(FIELDS_7(item, __VA_ARGS__))
#define FIELDS_7(item, first, ...) item(first) __VA_OPT__(FIELDS_8(item, __VA_ARGS__))
// A macro isn't expanded again within its own expansion, so the eighth step can't name `FIELDS_1`
// directly. It leaves `FIELDS_AGAIN` apart from its parentheses, and only the next scan joins them
// and starts over.
#define FIELDS_8(item, first, ...) \
    item(first) __VA_OPT__(FIELDS_AGAIN FIELDS_PARENTHESES(item, __VA_ARGS__))
#define FIELDS_AGAIN() FIELDS_1
#define FIELDS_PARENTHESES ()

// The item macro receives nothing but the field's name, so the class must be reachable under the
// fixed alias `FieldsSelf`.
#define FIELDS_ITEM(name) \
    {#name, ::base::TypeOf<decltype(FieldsSelf::name)>, offsetof(FieldsSelf, name)},
// The array is inside a function body, where the class is complete, as `offsetof` requires. It's
// static, so the returned span stays valid. Without fields, `__VA_OPT__` drops the array, which
// can't be empty, and the function returns an empty span.
#define FIELDS_DERIVED(Self, Parent, ...)                                                          \
    using FieldsParent = Parent;                                                                   \
    static constexpr const char* kTypeName = #Self;                                                \
    static std::span<const ::base::Field> Fields() {                                               \
        _Pragma("clang diagnostic push")                                                           \
            _Pragma("clang diagnostic ignored \"-Winvalid-offsetof\"") __VA_OPT__(                 \
                using FieldsSelf = Self;                                                           \
                static constexpr ::base::Field fields[] = {FIELDS_EACH(FIELDS_ITEM, __VA_ARGS__)}; \
                return fields;) _Pragma("clang diagnostic pop") return {};                         \
    }

// `void` marks a record without a parent, which ends the search in `FindField`.
#define FIELDS(Self, ...) FIELDS_DERIVED(Self, void, __VA_ARGS__)

// `override` requires a parent that already declares a virtual `Class()`, so the root class can't
// use this macro. A subclass that omits it reports its parent's class.
#define OBJECT_FIELDS(Self, Parent, ...)      \
    FIELDS_DERIVED(Self, Parent, __VA_ARGS__) \
    const ::base::TypeInfo& Class() const override { return *::base::TypeOf<Self>; }

// The commas inside the braces split each pair into separate macro arguments, but `__VA_ARGS__`
// puts them back together unchanged.
#define FORMER_FIELDS(...)                                                   \
    static std::span<const std::array<const char*, 2>> FormerFields() {      \
        static constexpr std::array<const char*, 2> names[] = {__VA_ARGS__}; \
        return names;                                                        \
    }

#define ENUM_NAMES_ITEM(name) {#name, static_cast<int64_t>(EnumSelf::name)},
// The unnamed parameter only selects the overload for this enumeration. Use the macro at namespace
// scope, in the enumeration's own namespace, so that the lookup finds the function. The limit of
// eighty items applies here too.
#define ENUM_NAMES(Enum, ...)                                               \
    inline std::span<const ::base::TypeInfo::EnumValue> EnumNamesOf(Enum) { \
        using EnumSelf = Enum;                                              \
        static constexpr ::base::TypeInfo::EnumValue values[] = {           \
            FIELDS_EACH(ENUM_NAMES_ITEM, __VA_ARGS__)};                     \
        return values;                                                      \
    }
