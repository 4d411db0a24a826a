#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "simulation/core/Types.h"

namespace simulation {

class CommandTable;

/// Writes or reads values bit by bit; the same calls do both. Reading past the end, or reading a
/// length that can't be right, throws `base::FormatError`.
class BitStream {
public:
    /// Creates a stream for writing. `commands` lists the commands that a compound command may
    /// contain.
    explicit BitStream(const CommandTable* commands = nullptr) : Commands(commands) {}
    /// Creates a stream for reading `bytes`.
    explicit BitStream(std::span<const uint8_t> bytes, const CommandTable* commands = nullptr)
        : Commands(commands), _bytes(bytes.begin(), bytes.end()), _isWriting(false) {}

    bool IsWriting() const { return _isWriting; }
    const std::vector<uint8_t>& Bytes() const { return _bytes; }

    /// Writes or reads a value. A flag takes one bit, an enumeration 32 bits, and other numbers the
    /// size of their type. Strings and lists start with their length, optionals with one bit. A
    /// record consists of its fields.
    template <class T>
    void Serialize(T& value) {
        Serialize(*base::TypeOf<T>, &value);
    }
    void Serialize(const base::TypeInfo& type, void* value);
    /// Writes or reads the number of elements that follow. Each of them takes at least `bitsEach`
    /// bits. Reading throws if that many elements can't fit into the rest of the stream.
    void SerializeCount(int32_t& count, int bitsEach);

    const CommandTable* Commands;

private:
    uint64_t Bits(uint64_t value, int count);

    std::vector<uint8_t> _bytes;
    size_t _position = 0;  // in bits
    bool _isWriting = true;
};

}  // namespace simulation
