#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "simulation/core/Types.h"

namespace simulation {

class CommandTable;

/// Writes or reads values bit by bit, by the same calls. Reading past the end, or a length that
/// can't be right, throws `base::FormatError`.
class BitStream {
public:
    /// Writes. `commands` are those that a command may contain.
    explicit BitStream(const CommandTable* commands = nullptr) : Commands(commands) {}
    /// Reads.
    explicit BitStream(std::span<const uint8_t> bytes, const CommandTable* commands = nullptr)
        : Commands(commands), _bytes(bytes.begin(), bytes.end()), _isWriting(false) {}

    bool IsWriting() const { return _isWriting; }
    const std::vector<uint8_t>& Bytes() const { return _bytes; }

    /// A flag is one bit, an enumeration 32, other numbers have their size; a text and a list begin
    /// with their length, an optional with a bit; a record is its fields.
    template <class T>
    void Serialize(T& value) {
        Serialize(*base::TypeOf<T>, &value);
    }
    void Serialize(const base::TypeInfo& type, void* value);
    /// How many elements follow. Each takes at least `bitsEach`; more than can be left are refused.
    void SerializeCount(int32_t& count, int bitsEach);

    const CommandTable* Commands;

private:
    uint64_t Bits(uint64_t value, int count);

    std::vector<uint8_t> _bytes;
    size_t _position = 0;  // in bits
    bool _isWriting = true;
};

}  // namespace simulation
