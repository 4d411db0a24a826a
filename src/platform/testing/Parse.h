#pragma once

#include <google/protobuf/text_format.h>

#include <string>

#include "base/Exception.h"

namespace platform {

/// Parses a message in text format, such as "i_d: 'a' quantity: 2". For tests.
template <class T>
T Parse(const std::string& text) {
    T message;
    if (!google::protobuf::TextFormat::ParseFromString(text, &message)) {
        throw base::FormatError(text);
    }
    return message;
}

}  // namespace platform
