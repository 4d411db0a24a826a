#pragma once

#include <memory>
#include <utility>

#include "platform/assets/Any.h"
#include "zek/assets/proto2any/common/any.pb.h"

namespace missions {

/// A packed message that is unpacked only once, no matter how many readers it has. Main thread.
class MissionPayload {
public:
    using Any = zek::assets::proto2any::common::Any;

    explicit MissionPayload(std::shared_ptr<const Any> any) : _any(std::move(any)) {}

    const Any& Packed() const { return *_any; }

    /// Returns null if the message has another type.
    template <class T>
    std::shared_ptr<const T> TryUnpack() const {
        if (!zek::assets::proto2any::common::Is<T>(*_any)) return nullptr;
        if (!_message) {
            if (auto message = zek::assets::proto2any::common::TryUnpack<T>(*_any)) {
                _message = std::make_shared<const T>(*std::move(message));
            }
        }
        return std::static_pointer_cast<const T>(_message);
    }

private:
    const std::shared_ptr<const Any> _any;
    mutable std::shared_ptr<const google::protobuf::Message> _message;
};

using MissionPayloadPtr = std::shared_ptr<const MissionPayload>;

}  // namespace missions
