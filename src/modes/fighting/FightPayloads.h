#pragma once

#include <memory>
#include <optional>

#include "missions/state/MissionPayload.h"
#include "platform/core/Logger.h"

/// Unpacks the fight data of missions and replies. The functions return nothing or null if the data
/// is of another type or damaged. Damaged data is also logged.
namespace modes::FightPayloads {

void LogDamaged(platform::Logger& logger, const google::protobuf::Descriptor& type);

template <class T>
std::optional<T> TryUnpack(const zek::assets::proto2any::common::Any& any,
                           platform::Logger& logger) {
    auto message = zek::assets::proto2any::common::TryUnpack<T>(any);
    if (!message && zek::assets::proto2any::common::Is<T>(any)) {
        LogDamaged(logger, *T::descriptor());
    }
    return message;
}

/// `payload` may be null.
template <class T>
std::shared_ptr<const T> TryUnpack(const missions::MissionPayloadPtr& payload,
                                   platform::Logger& logger) {
    if (!payload) return nullptr;
    auto message = payload->TryUnpack<T>();
    if (!message && zek::assets::proto2any::common::Is<T>(payload->Packed())) {
        LogDamaged(logger, *T::descriptor());
    }
    return message;
}

}  // namespace modes::FightPayloads
