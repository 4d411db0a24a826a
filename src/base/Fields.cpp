/*
 * Prints, walks and hashes values at run time, given only a `TypeInfo` and an untyped pointer.
 * `Walk` visits a value before its parts and is the basis of `HashOf`, while `AppendText` recurses
 * by itself because it has to write names and brackets around the parts. Both get a record's
 * fields from `ForEachField`, parents first, so the order of declaration affects hashes and texts.
 */
#include "base/Fields.h"

#include <cstring>

#include "base/FP.h"

namespace base {

namespace {

using Kinds = TypeInfo::Kinds;

// The multiplication carries differences only toward the high bits; the shift folds them back into
// the low ones.
uint64_t Mix(uint64_t a, uint64_t b) {
    a = (a ^ b) * 0x9E3779B97F4A7C15u;
    return a ^ (a >> 29);
}

void AppendText(const TypeInfo& type, void* value, std::string& text) {
    switch (type.Kind) {
        case Kinds::Bool:
            text += *static_cast<const bool*>(value) ? "true" : "false";
            break;
        case Kinds::Integer:
            text += std::to_string(type.GetInteger(value));
            break;
        case Kinds::Enum: {
            const int64_t number = type.GetInteger(value);
            // An enumeration without declared names has no `Values` and is printed as a number, as
            // is a value that matches no name. If two names share a value, the first one wins.
            if (type.Values) {
                for (const auto& [name, each] : type.Values()) {
                    if (each == number) {
                        text += name;
                        return;
                    }
                }
            }
            text += std::to_string(number);
            break;
        }
        case Kinds::Fixed:
            text += static_cast<const FP*>(value)->ToString();
            break;
        case Kinds::Real:
            text += std::to_string(type.Size == sizeof(float) ? *static_cast<const float*>(value)
                                                              : *static_cast<const double*>(value));
            break;
        case Kinds::Text:
            text += type.GetText(value);
            break;
        case Kinds::Record: {
            text += '{';
            const char* comma = "";
            ForEachField(type, [&](const Field& field) {
                text.append(comma).append(field.Name).append(": ");
                AppendText(*field.Type, field.In(value), text);
                comma = ", ";
            });
            text += '}';
            break;
        }
        case Kinds::List:
            text += '[';
            for (size_t i = 0; i < type.Count(value); ++i) {
                if (i) text += ", ";
                AppendText(*type.Element, type.At(value, i), text);
            }
            text += ']';
            break;
        case Kinds::Optional:
            if (!type.Count(value)) {
                text += "null";
            } else {
                // A pointer to an object is printed with the fields of its actual class, not just
                // those of the declared element type. `ClassOf` may only be called after `Count`
                // has shown that there is an object.
                const TypeInfo& inner = type.ClassOf ? type.ClassOf(value) : *type.Element;
                if (type.ClassOf) text += inner.Name;
                AppendText(inner, type.At(value, 0), text);
            }
            break;
    }
}

}  // namespace

int64_t TypeInfo::GetInteger(const void* value) const {
    // The two arguments only pass types. The byte 0xFF gives -1 if the type is signed, otherwise
    // 255. An unsigned 64-bit value above INT64_MAX comes out negative.
    const auto read = [&]<class S, class U>(S, U) -> int64_t {
        U bits;
        std::memcpy(&bits, value, sizeof(bits));
        return IsSigned ? static_cast<int64_t>(static_cast<S>(bits)) : static_cast<int64_t>(bits);
    };
    switch (Size) {
        case 1:
            return read(int8_t{}, uint8_t{});
        case 2:
            return read(int16_t{}, uint16_t{});
        case 4:
            return read(int32_t{}, uint32_t{});
        default:
            return read(int64_t{}, uint64_t{});
    }
}

void TypeInfo::SetInteger(void* value, int64_t integer) const {
    // Higher bytes are dropped without a range check: 300 stored in one byte becomes 44.
    std::memcpy(value, &integer, Size);  // little-endian, as on all supported devices
}

const Field* FindField(const TypeInfo& record, std::string_view name) {
    for (const TypeInfo* type = &record; type; type = type->Parent) {
        if (type->FormerNames) {
            for (const auto& [former, now] : type->FormerNames()) {
                // The loop goes on with the new name, so {"A", "B"}, {"B", "C"} leads from "A" to
                // "C" if older renames come first. The new name also applies to the search in the
                // parents.
                if (name == former) name = now;
            }
        }
        // A record's own fields are searched before its parent's, so they hide inherited ones of
        // the same name.
        for (const Field& field : type->Fields()) {
            if (name == field.Name) return &field;
        }
    }
    return nullptr;
}

void ForEachField(const TypeInfo& record, const std::function<void(const Field&)>& visit) {
    if (record.Parent) ForEachField(*record.Parent, visit);
    for (const Field& field : record.Fields()) visit(field);
}

void Walk(const TypeInfo& type, void* value,
          const std::function<bool(const TypeInfo& type, void* value)>& visit) {
    // A visitor that returns false keeps the walk out of this value's parts; its siblings are
    // still visited.
    if (!visit(type, value)) return;
    if (type.Kind == Kinds::Record) {
        ForEachField(type, [&](const Field& field) { Walk(*field.Type, field.In(value), visit); });
    } else if (type.Kind == Kinds::List || type.Kind == Kinds::Optional) {
        // An empty optional or pointer has a count of 0, so `ClassOf` and `At` aren't called for
        // it.
        for (size_t i = 0; i < type.Count(value); ++i) {
            Walk(type.ClassOf ? type.ClassOf(value) : *type.Element, type.At(value, i), visit);
        }
    }
}

uint64_t HashBytes(const void* bytes, size_t size, uint64_t seed) {
    const char* at = static_cast<const char*>(bytes);
    const auto next = [&at] {
        uint64_t word;
        std::memcpy(&word, at, sizeof(word));
        at += sizeof(word);
        return word;
    };
    // Four independent lanes let the processor overlap the multiplications. 100 bytes take three
    // rounds of 32, no single words, and a tail of 4.
    uint64_t lanes[4] = {seed, 1, 2, 3};
    size_t left = size;
    for (; left >= 32; left -= 32) {
        for (uint64_t& lane : lanes) lane = Mix(lane, next());
    }
    uint64_t hash = Mix(Mix(lanes[0], lanes[1]), Mix(lanes[2], lanes[3]));
    for (; left >= 8; left -= 8) hash = Mix(hash, next());
    uint64_t last = 0;
    std::memcpy(&last, at, left);
    // The tail is padded with zeros, so the size must be mixed in to tell "a" from "a" followed by
    // a zero byte.
    return Mix(Mix(hash, last), size);
}

uint64_t HashOf(const TypeInfo& type, const void* value, uint64_t seed) {
    // `Walk` would give the same hash, since its visitor treats a plain value the same way; this
    // only saves the detour.
    if (type.IsPlain) return HashBytes(value, type.Size, seed);
    uint64_t hash = seed;
    // The cast is needed because `At` and `Walk` take mutable pointers. This visitor only reads.
    Walk(type, const_cast<void*>(value), [&](const TypeInfo& inner, void* part) {
        if (inner.IsPlain) {
            hash = HashBytes(part, inner.Size, hash);
            return false;
        }
        switch (inner.Kind) {
            case Kinds::Text: {
                const std::string text = inner.GetText(part);
                hash = HashBytes(text.data(), text.size(), hash);
                break;
            }
            case Kinds::Real:
                hash = HashBytes(part, inner.Size, hash);
                break;
            case Kinds::List:
            case Kinds::Optional:
                // Without the count, [[1], [2, 3]] and [[1, 2], [3]] would feed the same elements
                // into the hash.
                hash = Mix(hash, inner.Count(part));
                break;
            default:
                break;
        }
        return true;
    });
    return hash;
}

std::string TextOf(const TypeInfo& type, const void* value) {
    std::string text;
    AppendText(type, const_cast<void*>(value), text);
    return text;
}

}  // namespace base
