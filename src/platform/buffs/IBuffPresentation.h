#pragma once

#include <memory>
#include <string>

#include "platform/assets/StandardPresentables.h"
#include "platform/buffs/Buffs.h"
#include "zek/assets/buffs/common/buffs.pb.h"

namespace platform {

/// How a buff is shown, be it a template of a level not yet reached or an instance of one reached.
class IBuffPresentation : public INameDescriptionIcon {
public:
    virtual const zek::assets::presentables::common::PresentablesContainer& Presentables()
        const = 0;
    virtual bool IsVisible() const = 0;
    /// The id of the `Origin` that tells where the buff comes from; empty for none.
    virtual const std::string& Origin() const = 0;
};

/// A template or an instance as an `IBuffPresentation`. Texts are formatted at each read.
template <class Buff>
class BuffPresentation : public IBuffPresentation {
public:
    /// The pointer may keep the container that the buff stands in.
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

/// All buffs of a container, which they keep.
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
