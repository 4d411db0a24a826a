/*
 * Packs values into bits and unpacks them by walking their type descriptions. `Serialize` breaks a
 * value down by kind until numbers are left, and those go through `Bits`, which advances the
 * shared position. When writing, `Bits` returns the bits it has just stored, so both directions
 * can assign its result. The stream holds no type tags, so a reader must ask for the same types in
 * the same order as the writer.
 */
#include "simulation/core/BitStream.h"

#include <algorithm>

#include "base/Exception.h"

namespace simulation {

namespace {

/// Returns the minimum number of bits that a value of the type takes.
int LeastBits(const base::TypeInfo& type) {
    using Kinds = base::TypeInfo::Kinds;
    switch (type.Kind) {
        case Kinds::Enum:
            return 32;
        case Kinds::Integer:
        case Kinds::Fixed:
        case Kinds::Real:
            return static_cast<int>(type.Size) * 8;
        case Kinds::Text:
            return type.IsPlain ? static_cast<int>(type.Size) * 8 : 32;
        case Kinds::Record: {
            int sum = 0;
            base::ForEachField(type,
                               [&](const base::Field& field) { sum += LeastBits(*field.Type); });
            // A record without fields would give 0, and `SerializeCount` would then let any
            // nonnegative count pass.
            return std::max(sum, 1);
        }
        case Kinds::List:
            return type.Resize ? 32 : 1;
        case Kinds::Bool:
        case Kinds::Optional:
            break;
    }
    return 1;
}

}  // namespace

uint64_t BitStream::Bits(uint64_t value, int count) {
    if (_isWriting) {
        // Rounds up to whole bytes: 8 bits at position 6 need (6 + 8 + 7) / 8 = 2. New bytes start
        // at zero, which the OR below relies on.
        _bytes.resize((_position + count + 7) / 8);
    } else if (_position + count > _bytes.size() * 8) {
        throw base::FormatError("The bit stream ends too early");
    }
    uint64_t result = 0;
    // Each round stays within one byte and fills it from the lowest bit. Writing 0xA5 at position
    // 6 puts its low bits 01 at the top of byte 0, then the remaining 0x29 into byte 1.
    for (int done = 0; done < count;) {
        const int offset = static_cast<int>(_position % 8);
        const int part = std::min(8 - offset, count - done);
        const uint64_t mask = (1u << part) - 1;
        uint8_t& byte = _bytes[_position / 8];
        if (_isWriting) byte |= static_cast<uint8_t>((value >> done & mask) << offset);
        result |= (byte >> offset & mask) << done;
        done += part;
        _position += part;
    }
    return result;
}

void BitStream::Serialize(const base::TypeInfo& type, void* value) {
    using Kinds = base::TypeInfo::Kinds;
    const auto bits = [&](int count) {
        type.SetInteger(value, static_cast<int64_t>(
                                   Bits(static_cast<uint64_t>(type.GetInteger(value)), count)));
    };
    switch (type.Kind) {
        case Kinds::Bool: {
            auto& flag = *static_cast<bool*>(value);
            flag = Bits(flag, 1) != 0;
            break;
        }
        case Kinds::Enum:
            bits(32);
            break;
        case Kinds::Integer:
        case Kinds::Fixed:
        case Kinds::Real:
            bits(static_cast<int>(type.Size) * 8);
            break;
        case Kinds::Text: {
            if (type.IsPlain) {
                bits(static_cast<int>(type.Size) * 8);
                break;
            }
            std::string text = type.GetText(value);
            auto count = static_cast<int32_t>(text.size());
            // Checked before `resize`, so a corrupt length throws instead of causing a huge
            // allocation.
            SerializeCount(count, 8);
            text.resize(count);
            for (char& c : text) c = static_cast<char>(Bits(static_cast<uint8_t>(c), 8));
            if (!type.SetText(value, text))
                throw base::FormatError("The bit stream contains an invalid string");
            break;
        }
        case Kinds::Record:
            base::ForEachField(
                type, [&](const base::Field& field) { Serialize(*field.Type, field.In(value)); });
            break;
        case Kinds::List: {
            auto count = static_cast<int32_t>(type.Count(value));
            // A list without `Resize` has a fixed length, so no count is sent.
            if (type.Resize) {
                SerializeCount(count, LeastBits(*type.Element));
                if (!_isWriting) type.Resize(value, count);
            }
            for (int i = 0; i < count; ++i) Serialize(*type.Element, type.At(value, i));
            break;
        }
        case Kinds::Optional: {
            // The count doubles as the presence bit, and the element follows only if it is 1.
            const size_t count = Bits(type.Count(value), 1);
            if (!_isWriting) type.Resize(value, count);
            if (count) Serialize(*type.Element, type.At(value, 0));
            break;
        }
    }
}

void BitStream::SerializeCount(int32_t& count, int bitsEach) {
    Serialize(count);
    if (_isWriting) return;
    const auto left = static_cast<int64_t>(_bytes.size() * 8 - _position);
    // With 40 bits left and 32 per element, a count of 1 passes and 2 throws. The product needs 64
    // bits because a large count would overflow 32.
    if (count < 0 || int64_t{count} * bitsEach > left) {
        throw base::FormatError("The bit stream can't hold " + std::to_string(count) + " elements");
    }
}

}  // namespace simulation
