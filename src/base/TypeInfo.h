#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>

namespace base {

struct Field;

/// Describes a type at run time, so that its values can be accessed through untyped pointers.
struct TypeInfo {
    enum class Kinds : uint8_t {
        Bool,
        Integer,
        Enum,
        Fixed,     // FP
        Real,      // float, double
        Text,      // has a text form: GetText, SetText
        Record,    // has fields
        List,      // Count, At, and Resize unless its length is fixed
        Optional,  // like List, with a length of 0 or 1
    };

    Kinds Kind;
    bool IsSigned = false;
    bool IsPlain = false;  // equal values have equal bytes
    uint32_t Size;
    const char* Name = "";

    std::span<const Field> (*Fields)() = nullptr;  // Record: its own fields, without its parent's
    std::span<const std::array<const char*, 2>> (*FormerNames)() = nullptr;
    const TypeInfo* Parent = nullptr;  // Record: the base class, which starts at the same address

    struct EnumValue {
        const char* Name;
        int64_t Value;
    };
    std::span<const EnumValue> (*Values)() = nullptr;  // Enum

    const TypeInfo* Element = nullptr;  // List, Optional
    size_t (*Count)(const void* list) = nullptr;
    void* (*At)(void* list, size_t index) = nullptr;
    void (*Resize)(void* list, size_t count) = nullptr;
    /// Only set if the element is an object. `ClassOf` returns the object's own class. `Make`
    /// creates an object by its class name, or returns false if there is no such class.
    const TypeInfo& (*ClassOf)(const void* optional) = nullptr;
    bool (*Make)(void* optional, std::string_view className) = nullptr;

    std::string (*GetText)(const void* value) = nullptr;
    /// Returns false if the text doesn't represent a value of this type.
    bool (*SetText)(void* value, std::string_view text) = nullptr;

    /// Only for the kinds Integer and Enum.
    int64_t GetInteger(const void* value) const;
    void SetInteger(void* value, int64_t integer) const;
};

struct Field {
    const char* Name;
    const TypeInfo* Type;
    uint32_t Offset;

    void* In(void* record) const { return static_cast<char*>(record) + Offset; }
    const void* In(const void* record) const { return static_cast<const char*>(record) + Offset; }
};

/// Returns whether `type` is `ancestor` or derives from it.
inline bool IsA(const TypeInfo& type, const TypeInfo& ancestor) {
    for (const TypeInfo* each = &type; each; each = each->Parent) {
        if (each == &ancestor) return true;
    }
    return false;
}
/// Returns the field with this current or former name in the record or its parents, or null.
const Field* FindField(const TypeInfo& record, std::string_view name);
/// Visits all fields, those of the parents first.
void ForEachField(const TypeInfo& record, const std::function<void(const Field&)>& visit);
/// Visits the value and everything that it contains, in order. If `visit` returns false for a
/// value, its contents are skipped.
void Walk(const TypeInfo& type, void* value,
          const std::function<bool(const TypeInfo& type, void* value)>& visit);
uint64_t HashBytes(const void* bytes, size_t size, uint64_t seed = 0);
/// Returns equal hashes for equal values, on every device.
uint64_t HashOf(const TypeInfo& type, const void* value, uint64_t seed = 0);
/// Returns a single line, such as `{Time: 1.5, Skipped: 0}`.
std::string TextOf(const TypeInfo& type, const void* value);

}  // namespace base
