#pragma once

#include <memory>
#include <string>

#include "zek/assets/presentables/common/presentables/standard.fwd.h"

namespace zek::assets::presentables::common::presentables {

// The texts that the player reads, with their values inserted. Empty if the text is missing.
std::string Name(const NameDescriptionIconPresentable& presentable);
std::string Description(const NameDescriptionIconPresentable& presentable);
std::string SubTitle(const SubtitlePresentable& presentable);
std::string ToolTip(const ToolTipPresentable& presentable);
std::string LockText(const LockTextPresentable& presentable);

/// Creates a presentable from texts that need no translation.
NameDescriptionIconPresentable Universal(const std::string& name, const std::string& description,
                                         const std::string& icon);

}  // namespace zek::assets::presentables::common::presentables

namespace platform {

/// Something that is displayed with a name, a description and an icon. The icon is the address of
/// an image.
class INameDescriptionIcon {
public:
    virtual ~INameDescriptionIcon() = default;
    virtual std::string Name() const = 0;
    virtual std::string Description() const = 0;
    virtual std::string Icon() const = 0;

    /// True if there is enough to display: a name and an icon.
    static bool IsValid(const INameDescriptionIcon* shown);
};

/// Adapts a presentable from the config data to `INameDescriptionIcon`.
class NameDescriptionIcon : public INameDescriptionIcon {
public:
    using Presentable =
        zek::assets::presentables::common::presentables::NameDescriptionIconPresentable;

    explicit NameDescriptionIcon(std::shared_ptr<const Presentable> presentable)
        : _presentable(std::move(presentable)) {}

    std::string Name() const override;
    std::string Description() const override;
    std::string Icon() const override;

private:
    const std::shared_ptr<const Presentable> _presentable;
};

}  // namespace platform
