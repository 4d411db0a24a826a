/*
 * Looks up the title of a hub section by its name and falls back to the name in capitals.
 */
#include "ui/core/strings/SocialStrings.h"

#include "base/Text.h"

std::string ui::DuelsStrings::PvPHubSubStateTitle(const std::string& name) {
    const auto title = base::ToUpper(name);
    return StringsBase::GetString("ID_PVP_HUB_SCREEN_SUBTITLE_" + title, title);
}
