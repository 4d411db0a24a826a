#include "base/Guid.h"

#include <openssl/rand.h>

#include "base/Exception.h"

namespace base {

std::string NewGuid() {
    uint8_t bytes[16];
    if (RAND_bytes(bytes, sizeof bytes) != 1) throw Exception("the system gives no random bytes");
    bytes[6] = (bytes[6] & 0x0f) | 0x40;  // version 4: random
    bytes[8] = (bytes[8] & 0x3f) | 0x80;  // its variant

    std::string text;
    text.reserve(36);
    for (size_t i = 0; i < sizeof bytes; ++i) {
        if (i == 4 || i == 6 || i == 8 || i == 10) text += '-';
        text += "0123456789abcdef"[bytes[i] >> 4];
        text += "0123456789abcdef"[bytes[i] & 15];
    }
    return text;
}

}  // namespace base
