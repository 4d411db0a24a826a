#pragma once

#include <memory>
#include <string>

#include "zek/assets/presentables/common/presentables/standard.fwd.h"

namespace zek::assets::presentables::common::presentables {

// What the player reads, with the formatting's values filled in; empty where the text is missing.
std::string Name(const NameDescriptionIconPresentable& presentable);
std::string Description(const NameDescriptionIconPresentable& presentable);
std::string SubTitle(const SubtitlePresentable& presentable);
std::string ToolTip(const ToolTipPresentable& presentable);
std::string LockText(const LockTextPresentable& presentable);

/// A presentable of texts that need no translation.
NameDescriptionIconPresentable Universal(const std::string& name, const std::string& description,
                                         const std::string& icon);

}  // namespace zek::assets::presentables::common::presentables

namespace platform {

/// What is shown by a name, a description and an icon. The icon is the address of an image.
class INameDescriptionIcon {
public:
    virtual ~INameDescriptionIcon() = default;
    virtual std::string Name() const = 0;
    virtual std::string Description() const = 0;
    virtual std::string Icon() const = 0;

    /// Whether there is enough to show: a name and an icon.
    static bool IsValid(const INameDescriptionIcon* shown);
};

/// A presentable of config data as an `INameDescriptionIcon`.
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
