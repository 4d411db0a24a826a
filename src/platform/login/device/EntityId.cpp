/*
 * Builds and checks ids with the layout of a version 7 UUID, in which byte 10 holds the entity
 * type instead of random bits.
 */
#include "platform/login/device/EntityId.h"

#include "base/Clock.h"
#include "base/Crypto.h"
#include "base/Encoding.h"
#include "base/Exception.h"

namespace platform {

using zek::assets::entity::common::EntityType;

namespace {

constexpr size_t entityTypeByteIndex = 10;
constexpr size_t dashes[] = {8, 13, 18, 23};

}  // namespace

std::string NewEntityId(EntityType type) {
    std::string bytes = base::RandomBytes(16);
    const int64_t milliseconds = base::Clock::Now().UnixMilliseconds();
    // Stores the low 48 bits, highest byte first, so that ids sort by their millisecond:
    // 1704067200000 becomes 01 8c c2 51 f4 00.
    for (int i = 0; i < 6; ++i) bytes[i] = static_cast<char>(milliseconds >> (8 * (5 - i)));
    bytes[6] = static_cast<char>((bytes[6] & 0x0f) | 0x70);
    bytes[8] = static_cast<char>((bytes[8] & 0x3f) | 0x80);
    bytes[entityTypeByteIndex] = static_cast<char>(type);
    std::string text = base::ToHex(bytes);
    for (const size_t dash : dashes) text.insert(dash, "-");
    return text;
}

std::optional<EntityType> TryGetEntityType(std::string_view id) {
    if (id.size() != 36) return std::nullopt;
    std::string digits(id);
    // Goes from back to front, since each erased dash shifts the positions behind it. NewEntityId
    // inserts from the front for the same reason.
    for (const size_t dash : {23, 18, 13, 8}) {
        if (digits[dash] != '-') return std::nullopt;
        digits.erase(dash, 1);
    }
    try {
        return static_cast<EntityType>(
            static_cast<unsigned char>(base::FromHex(digits)[entityTypeByteIndex]));
    } catch (const base::FormatError&) {
        return std::nullopt;
    }
}

}  // namespace platform
