#pragma once

#include <memory>
#include <string>

#include "platform/assets/StandardPresentables.h"
#include "platform/buffs/Buffs.h"
#include "zek/assets/buffs/common/buffs.pb.h"

namespace platform {

/// Describes how to display a buff, which is either the template of a level that hasn't been
/// reached yet or the instance of one that has.
class IBuffPresentation : public INameDescriptionIcon {
public:
    virtual const zek::assets::presentables::common::PresentablesContainer& Presentables()
        const = 0;
    virtual bool IsVisible() const = 0;
    /// The id of the `Origin` that describes where the buff comes from, or an empty string.
    virtual const std::string& Origin() const = 0;
};

/// Adapts a template or an instance to `IBuffPresentation`. Texts are formatted each time they are
/// read.
template <class Buff>
class BuffPresentation : public IBuffPresentation {
public:
    /// The pointer may keep the buff's container alive.
    explicit BuffPresentation(std::shared_ptr<const Buff> buff) : _buff(std::move(buff)) {}

    const Buff& Message() const { return *_buff; }
    std::string Name() const override { return zek::assets::buffs::common::Name(*_buff); }
    std::string Description() const override {
        return zek::assets::buffs::common::Description(*_buff);
    }
    std::string Icon() const override { return zek::assets::buffs::common::Icon(*_buff); }
    const zek::assets::presentables::common::PresentablesContainer& Presentables() const override {
        return _buff->presentables();
    }
    bool IsVisible() const override { return _buff->is_visible(); }
    const std::string& Origin() const override { return _buff->origin(); }

private:
    const std::shared_ptr<const Buff> _buff;
};

using BuffTemplatePresentation = BuffPresentation<zek::assets::buffs::common::BuffTemplate>;
using BuffInstancePresentation = BuffPresentation<zek::assets::buffs::common::BuffInstance>;

/// Adapts all buffs of a container. The returned objects keep the container alive.
template <class Container, class Buff>
std::vector<std::shared_ptr<const IBuffPresentation>> BuffPresentations(
    std::shared_ptr<const Container> container,
    const google::protobuf::RepeatedPtrField<Buff>& buffs) {
    std::vector<std::shared_ptr<const IBuffPresentation>> shown;
    for (const Buff& buff : buffs) {
        shown.push_back(std::make_shared<const BuffPresentation<Buff>>(
            std::shared_ptr<const Buff>(container, &buff)));
    }
    return shown;
}

}  // namespace platform
