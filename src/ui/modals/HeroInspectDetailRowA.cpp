#include "ui/modals/HeroInspectDetailRowA.h"

#include "toolkit/controls/Label.h"

namespace ui {

void HeroInspectDetailRowA::SetIcon(const std::string& iconClass) {
    ReplaceClass(Q("icon"), _iconClass, iconClass);
}

void HeroInspectDetailRowA::SetTitle(const std::string& title) {
    if (auto* const label = Q<toolkit::Label>("title")) label->SetText(title);
}

void HeroInspectDetailRowA::SetDescription(const std::string& description) {
    if (auto* const label = Q<toolkit::Label>("detail-description")) label->SetText(description);
}

}  // namespace ui
