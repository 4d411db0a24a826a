#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/FP.h"
#include "platform/assets/Any.h"
#include "zek/assets/buffs/common/buffs.pb.h"
#include "zek/assets/localization/common/localization.fwd.h"
#include "zek/services/buffs/common/buffs.pb.h"

/// Functions for buff templates and buff instances.
namespace zek::assets::buffs::common {

// The texts that the player reads. Empty without a presentable.
std::string Name(const BuffTemplate& buff);
std::string Name(const BuffInstance& buff);
std::string Description(const BuffTemplate& buff);
std::string Description(const BuffInstance& buff);
/// The address of an image.
std::string Icon(const BuffTemplate& buff);
std::string Icon(const BuffInstance& buff);

/// Inserts the values into the instance's name and description, replacing the previous values.
void ApplyFormatting(BuffInstance& instance,
                     const zek::assets::localization::common::LocalizedFormatting& formatting);

/// Creates an instance that the server doesn't know, with the template's payload. The template must
/// have `buff_data`.
BuffInstance ToClientOnlyInstance(const BuffTemplate& buff);
/// Like `ToClientOnlyInstance`, but without the payload, which the caller adds later.
BuffInstance ToInstanceWithoutPayload(const BuffTemplate& buff);

/// Returns nullopt if the curve has no value at `x`. Throws if there is no curve.
std::optional<base::FP> Evaluate(const BuffTemplateCurveWithSource& curve, base::FP x);

using Any = zek::assets::proto2any::common::Any;

/// Returns null if the buff has no payload.
const Any* Payload(const BuffTemplate& buff);
const Any* Payload(const BuffInstance& buff);

/// Parses the payload into `data`. Returns false if there is no payload, if it has another type, or
/// if it is damaged, which is logged.
bool TryUnpack(const Any* payload, google::protobuf::Message& data);

/// Returns the payloads of type T from a container's templates or instances.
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

/// Returns nullopt if the payload has another type or is damaged.
template <class T>
std::optional<T> TryUnpack(const ActivatedBuffInstance& buff) {
    T payload;
    const bool fits = zek::assets::buffs::common::TryUnpack(
        zek::assets::buffs::common::Payload(buff.buff_instance()), payload);
    return fits ? std::optional<T>(std::move(payload)) : std::nullopt;
}

}  // namespace zek::services::buffs::common
