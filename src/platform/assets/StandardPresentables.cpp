/*
 * Turns presentable messages from the config data into strings for display. Names and descriptions
 * go through `Format` together with the message's formatting, while subtitles, tooltips and lock
 * texts are returned as translated. `NameDescriptionIcon` forwards to the same free functions, so
 * both ways of reading a presentable give the same text.
 */
#include "platform/assets/StandardPresentables.h"

#include "platform/assets/LocalizedFormatting.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace zek::assets::presentables::common::presentables {

std::string Name(const NameDescriptionIconPresentable& presentable) {
    return Format(presentable.name_localized(), presentable.formatting());
}

std::string Description(const NameDescriptionIconPresentable& presentable) {
    return Format(presentable.description_localized(), presentable.formatting());
}

std::string SubTitle(const SubtitlePresentable& presentable) {
    return presentable.subtitle_localized().translated();
}

std::string ToolTip(const ToolTipPresentable& presentable) {
    return presentable.tool_tip_localized().translated();
}

std::string LockText(const LockTextPresentable& presentable) {
    return presentable.lock_text_localized().translated();
}

// Sets no formatting, so `Name` and `Description` later pass an empty formatting message along
// with these texts.
NameDescriptionIconPresentable Universal(const std::string& name, const std::string& description,
                                         const std::string& icon) {
    NameDescriptionIconPresentable presentable;
    presentable.mutable_name_localized()->set_translated(name);
    presentable.mutable_description_localized()->set_translated(description);
    presentable.set_icon(icon);
    return presentable;
}

}  // namespace zek::assets::presentables::common::presentables

namespace platform {

// Accepts null, which counts as invalid. An empty description doesn't matter.
bool INameDescriptionIcon::IsValid(const INameDescriptionIcon* shown) {
    return shown && !shown->Name().empty() && !shown->Icon().empty();
}

std::string NameDescriptionIcon::Name() const {
    // The full qualification is needed: inside the class, a plain `Name` finds this member, which
    // takes no argument, and hides the free function.
    return zek::assets::presentables::common::presentables::Name(*_presentable);
}

std::string NameDescriptionIcon::Description() const {
    return zek::assets::presentables::common::presentables::Description(*_presentable);
}

std::string NameDescriptionIcon::Icon() const { return _presentable->icon(); }

}  // namespace platform
