/*
 * Reads display texts and payloads from buff templates and instances, and builds instances from
 * templates. Both ways of building share `ToInstanceWithoutPayload`, and `ToClientOnlyInstance`
 * then adds the payload. Reading relies on protobuf accessors, which yield a default message for
 * an unset field, so chains of them need no null checks.
 */
#include "platform/buffs/Buffs.h"

#include "base/Exception.h"
#include "base/Unhandled.h"
#include "platform/assets/Curves.h"
#include "platform/assets/StandardPresentables.h"
#include "zek/assets/buffs/common/buffs.pb.h"
#include "zek/services/buffs/common/buffs.pb.h"

namespace zek::assets::buffs::common {

// The argument is a presentable, so this calls the overload for presentables and not itself.
std::string Name(const BuffTemplate& buff) { return Name(buff.presentable()); }
std::string Name(const BuffInstance& buff) { return Name(buff.presentable()); }
std::string Description(const BuffTemplate& buff) { return Description(buff.presentable()); }
std::string Description(const BuffInstance& buff) { return Description(buff.presentable()); }
std::string Icon(const BuffTemplate& buff) { return buff.presentable().icon(); }
std::string Icon(const BuffInstance& buff) { return buff.presentable().icon(); }

void ApplyFormatting(BuffInstance& instance,
                     const zek::assets::localization::common::LocalizedFormatting& formatting) {
    // Without this check, `mutable_presentable` would create an empty presentable, and the
    // instance would then claim to have one.
    if (!instance.has_presentable()) return;
    *instance.mutable_presentable()->mutable_formatting() = formatting;
}

BuffInstance ToClientOnlyInstance(const BuffTemplate& buff) {
    BuffInstance instance = ToInstanceWithoutPayload(buff);
    if (const Any* const payload = Payload(buff)) {
        *instance.mutable_buff_data()->mutable_type_data()->mutable_data() = *payload;
    }
    return instance;
}

BuffInstance ToInstanceWithoutPayload(const BuffTemplate& buff) {
    if (!buff.has_buff_data()) {
        throw base::ArgumentError("The buff template " + buff.template_i_d() + " has no data");
    }
    BuffInstance instance;
    instance.set_template_i_d(buff.template_i_d());
    instance.set_is_visible(buff.is_visible());
    instance.set_origin(buff.origin());
    auto& data = *instance.mutable_buff_data();
    data.set_type(buff.buff_data().type());
    if (buff.buff_data().has_type_data()) {
        // The version is copied without the data. A template without `type_data` gives an instance
        // without it, too.
        data.mutable_type_data()->set_version(buff.buff_data().type_data().version());
    }
    if (buff.has_presentable()) *instance.mutable_presentable() = buff.presentable();
    if (buff.has_presentables()) *instance.mutable_presentables() = buff.presentables();
    return instance;
}

std::optional<base::FP> Evaluate(const BuffTemplateCurveWithSource& curve, base::FP x) {
    if (!curve.has_curve()) throw base::ArgumentError("A buff's value has no curve");
    return Evaluate(curve.curve(), x);
}

const Any* Payload(const BuffTemplate& buff) {
    // The pointer refers to a part of the buff, so it's valid only while the buff lives and its
    // payload isn't replaced.
    return buff.buff_data().type_data().has_data() ? &buff.buff_data().type_data().data() : nullptr;
}

const Any* Payload(const BuffInstance& buff) {
    return buff.buff_data().type_data().has_data() ? &buff.buff_data().type_data().data() : nullptr;
}

bool TryUnpack(const Any* payload, google::protobuf::Message& data) {
    // Another type is an ordinary outcome, as when `BuffsOfType` sifts a mixed container, so it
    // isn't reported. Only a payload of the right type that can't be read is.
    if (!payload || !Is(*payload, *data.GetDescriptor())) return false;
    try {
        Read(*payload, data);
        return true;
    } catch (const base::FormatError&) {
        base::ReportUnhandled(std::current_exception(), "a buff's payload");
        return false;
    }
}

}  // namespace zek::assets::buffs::common
