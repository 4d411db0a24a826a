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

/// How values of one type are reached when only their address is known.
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
        Optional,  // the same, with a length of 0 or 1
    };

    Kinds Kind;
    bool IsSigned = false;
    bool IsPlain = false;  // equal values have equal bytes
    uint32_t Size;
    const char* Name = "";

    std::span<const Field> (*Fields)() = nullptr;  // Record: its own, without its parent's
    std::span<const std::array<const char*, 2>> (*FormerNames)() = nullptr;
    const TypeInfo* Parent = nullptr;  // Record: the part at the same address that comes first

    struct EnumValue {
        const char* Name;
        int64_t Value;
    };
    std::span<const EnumValue> (*Values)() = nullptr;  // Enum

    const TypeInfo* Element = nullptr;  // List, Optional
    size_t (*Count)(const void* list) = nullptr;
    void* (*At)(void* list, size_t index) = nullptr;
    void (*Resize)(void* list, size_t count) = nullptr;
    /// Only where the element is an object: its own class, and making one by its class name (false
    /// if there is no such class).
    const TypeInfo& (*ClassOf)(const void* optional) = nullptr;
    bool (*Make)(void* optional, std::string_view className) = nullptr;

    std::string (*GetText)(const void* value) = nullptr;
    /// False if the text doesn't name a value of this type.
    bool (*SetText)(void* value, std::string_view text) = nullptr;

    /// Integer and Enum.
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

/// Whether it is `ancestor` or derives from it.
inline bool IsA(const TypeInfo& type, const TypeInfo& ancestor) {
    for (const TypeInfo* each = &type; each; each = each->Parent) {
        if (each == &ancestor) return true;
    }
    return false;
}
/// The field of that name, or former name, in the record or its parents; null if there is none.
const Field* FindField(const TypeInfo& record, std::string_view name);
/// All fields, the parents' first.
void ForEachField(const TypeInfo& record, const std::function<void(const Field&)>& visit);
/// Calls `visit` for the value and for all that it contains, in order; where it returns false, the
/// inside is left out.
void Walk(const TypeInfo& type, void* value,
          const std::function<bool(const TypeInfo& type, void* value)>& visit);
uint64_t HashBytes(const void* bytes, size_t size, uint64_t seed = 0);
/// Equal values have equal hashes, on every device.
uint64_t HashOf(const TypeInfo& type, const void* value, uint64_t seed = 0);
/// One line: `{Time: 1.5, Skipped: 0}`.
std::string TextOf(const TypeInfo& type, const void* value);

}  // namespace base
