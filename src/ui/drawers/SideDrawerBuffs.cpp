/*
 * Builds a list of buffs from the drawer's data. A section becomes an instance of a layout
 * document with a title, a tooltip and one element per buff, and the finished sections go to the
 * frame together, which puts them in the scroll view and makes their tabs. The tooltips are
 * created along with the sections but attached in `OnAttach`.
 */
#include "ui/drawers/SideDrawerBuffs.h"

#include "toolkit/controls/Label.h"
#include "ui/drawers/SideDrawerHeader.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/items/BuffInfo.h"

namespace ui {

void SideDrawerBuffs::OnInit() {
    ScreenWithSideDrawer::OnInit();
    if (auto* const header = Header()) header->SetText(Data()->Title, "", "");
    // These belong to titles of earlier sections, so they are dropped before the sections are.
    _explanations.clear();
    ClearScrollView();
    size_t count = 0;
    std::vector<SideDrawerTabSection> sections;
    for (const auto& section : Data()->BuffSections) {
        const toolkit::ElementPtr element = MakeSection(section);
        // A section whose layout can't be created gets no tab, and its buffs are left out of the
        // total.
        if (!element) continue;
        sections.push_back({section.SectionTabIcon, element});
        count += section.Buffs.size();
    }
    AddTabSections(sections);
    WriteText(*this, "BuffsCountLabel", std::to_string(count));
}

toolkit::ElementPtr SideDrawerBuffs::MakeSection(const SideDrawerBuffsData::BuffSection& section) {
    const toolkit::ElementPtr element =
        UserInterface::Current().Documents().Instantiate("buffSectionContainer");
    if (!element) return nullptr;
    WriteText(*element, "TitleLabel", section.SectionName);
    if (Element* const title = element->Q("Title")) {
        _explanations.push_back(std::make_unique<Explanation>(*title, false));
        _explanations.back()->Set("buff_" + section.SectionName, section.SectionTooltipTitle,
                                  section.SectionTooltipDescription, UIPosition::Left);
    }
    Element* const container = element->Q("BuffInfoContainer");
    if (!container) return element;
    for (const BuffItemData& buff : section.Buffs)
        AddInstance<BuffInfo>(*container).SetBuffData(buff);
    return element;
}

void SideDrawerBuffs::OnAttach() {
    for (const auto& explanation : _explanations) explanation->Attach();
}

}  // namespace ui
