/*
 * Turns the details of failed buff requests into C++ exceptions. Each type of detail has its own
 * instantiation of one class template, so a caller can catch just that kind of failure and read
 * its `Details`. The root can create these exceptions only once `RegisterBuffsExceptions` has told
 * it how to convert each type.
 */
#pragma once

#include "platform/core/Root.h"
#include "zek/services/buffs/common/errors.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace platform {

/// The server rejected a request about buffs.
template <class Detail>
class BuffsException : public CustomException {
public:
    using Base = CustomException;
    BuffsException(const std::string& message, Detail details)
        : CustomException(message), Details(std::move(details)) {}

    Detail Details;
};

using BuffsException_GetActiveBuffsError =
    BuffsException<zek::services::buffs::common::GetActiveBuffsError>;
using BuffsException_ActivateBuffsError =
    BuffsException<zek::services::buffs::common::ActivateBuffsError>;
using BuffsException_DeactivateBuffsError =
    BuffsException<zek::services::buffs::common::DeactivateBuffsError>;

/// Call this from the `Init` of managers that use buff services.
inline void RegisterBuffsExceptions(Root& root) {
    // The argument serves only to deduce `Detail`. Its value is ignored, so empty messages will
    // do.
    const auto add = [&root]<class Detail>(Detail) {
        root.RegisterException<Detail>([](const auto& status, const Detail& details) {
            return BuffsException<Detail>(status.message(), details);
        });
    };
    add(zek::services::buffs::common::GetActiveBuffsError());
    add(zek::services::buffs::common::ActivateBuffsError());
    add(zek::services::buffs::common::DeactivateBuffsError());
}

}  // namespace platform
