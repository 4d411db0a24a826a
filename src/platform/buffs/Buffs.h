#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/FP.h"
#include "platform/assets/Any.h"
#include "zek/assets/buffs/common/buffs.pb.h"
#include "zek/assets/localization/common/localization.fwd.h"
#include "zek/services/buffs/common/buffs.pb.h"

/// What templates and instances of buffs do beyond their fields.
namespace zek::assets::buffs::common {

// As the player reads them; empty without a presentable.
std::string Name(const BuffTemplate& buff);
std::string Name(const BuffInstance& buff);
std::string Description(const BuffTemplate& buff);
std::string Description(const BuffInstance& buff);
/// An image's address.
std::string Icon(const BuffTemplate& buff);
std::string Icon(const BuffInstance& buff);

/// Puts the values into the instance's name and description, in place of those that it came with.
void ApplyFormatting(BuffInstance& instance,
                     const zek::assets::localization::common::LocalizedFormatting& formatting);

/// An instance that no server knows of, with the template's payload. The template must have
/// `buff_data`.
BuffInstance ToClientOnlyInstance(const BuffTemplate& buff);
/// The same for a payload that is still to come.
BuffInstance ToInstanceWithoutPayload(const BuffTemplate& buff);

/// None where the curve has no value; an error without a curve.
std::optional<base::FP> Evaluate(const BuffTemplateCurveWithSource& curve, base::FP x);

using Any = zek::assets::proto2any::common::Any;

/// Null if the buff has none.
const Any* Payload(const BuffTemplate& buff);
const Any* Payload(const BuffInstance& buff);

/// The payload as `data`. False for none, for another type and, with a log line, for one that is
/// damaged.
bool TryUnpack(const Any* payload, google::protobuf::Message& data);

/// The payloads that are a T, out of a container's templates or instances.
template <class T, class Buffs>
std::vector<T> BuffsOfType(const Buffs& buffs) {
    std::vector<T> payloads;
    for (const auto& buff : buffs) {
        if (T payload; TryUnpack(Payload(buff), payload)) payloads.push_back(std::move(payload));
    }
    return payloads;
}

}  // namespace zek::assets::buffs::common

namespace zek::services::buffs::common {

/// None for a payload of another type, or one that is damaged.
template <class T>
std::optional<T> TryUnpack(const ActivatedBuffInstance& buff) {
    T payload;
    const bool fits = zek::assets::buffs::common::TryUnpack(
        zek::assets::buffs::common::Payload(buff.buff_instance()), payload);
    return fits ? std::optional<T>(std::move(payload)) : std::nullopt;
}

}  // namespace zek::services::buffs::common
