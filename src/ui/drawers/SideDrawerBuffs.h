#pragma once

#include "ui/drawers/ScreenWithSideDrawer.h"
#include "ui/widgets/items/BuffItemData.h"
#include "ui/widgets/texts/Explanation.h"

namespace ui {

struct SideDrawerBuffsData : SideDrawerBaseData {
    struct BuffSection {
        std::string SectionName;
        std::string SectionTabIcon;
        std::string SectionTooltipTitle, SectionTooltipDescription;
        std::vector<BuffItemData> Buffs;
    };
    SideDrawerBuffsData() : SideDrawerBaseData(UIPosition::Right) {}
    explicit SideDrawerBuffsData(std::vector<BuffSection> sections) : SideDrawerBuffsData() {
        BuffSections = std::move(sections);
    }

    std::vector<BuffSection> BuffSections;
};

/// Lists the active buffs in sections, each with a tab. The label "BuffsCountLabel" shows how many
/// buffs there are in total.
class SideDrawerBuffs : public ScreenWithSideDrawer<SideDrawerBuffsData> {
protected:
    void OnInit() override;
    void OnAttach() override;

private:
    toolkit::ElementPtr MakeSection(const SideDrawerBuffsData::BuffSection& section);

    std::vector<std::unique_ptr<Explanation>> _explanations;  // tooltips of the section titles
};

}  // namespace ui
