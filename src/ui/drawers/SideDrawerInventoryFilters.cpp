/*
 * Builds the sort and filter options from the drawer's data and connects them to the opener's
 * callbacks. `OnInit` sets up the footer buttons, empties both sections, fills them group by group
 * and finally creates the tabs. Radio groups go into the sort section, check boxes and tags into
 * the filter section, and `ResetAllSelections` relies on this split to find them again. The
 * selection lives in the widgets and with the opener, not in a field here.
 */
#include "ui/drawers/SideDrawerInventoryFilters.h"

#include "toolkit/controls/Label.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/drawers/SideDrawerHeader.h"
#include "ui/drawers/SideDrawerHeroInfo.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/inputs/Choices.h"

namespace ui {

namespace {

// Element names used both to fill the sections and to reset them, so the two places can't drift
// apart.
constexpr const char *SortPart = "SortTabSection", *FilterPart = "FiltersTabSection";

/// Removes everything but the section's heading, and shows or hides the section.
toolkit::Element& Prepare(toolkit::Element& section, const std::string& heading, bool isShown) {
    while (section.ChildCount() > 1) section.Children().back()->RemoveFromHierarchy();
    // The loop above removes children from the back until one is left, so the heading has to be
    // the first child of its section.
    if (auto* const header = section.Q<SideDrawerSubHeader>()) header->SetLabelText(heading);
    SetVisible(&section, isShown);
    return section;
}

void AddTitle(toolkit::Element& into, const std::string& text, const char* className) {
    const auto label = std::make_shared<toolkit::Label>();
    label->SetText(text);
    label->AddClass(className);
    into.Add(label);
}

// The reference stays valid because `into` shares ownership of the new element.
toolkit::Element& AddSection(toolkit::Element& into, const char* className) {
    const auto section = std::make_shared<toolkit::Element>();
    section->AddClass(className);
    into.Add(section);
    return *section;
}

}  // namespace

void SideDrawerInventoryFilters::OnInit() {
    ScreenWithSideDrawer::OnInit();
    const FilterDrawerData& data = *Data();
    if (auto* const footer = Footer()) {
        footer->SetButtonRowVisible(true);
        auto& buttons = *footer->ButtonRow();
        // Removes the buttons that the row already has, so that it ends up with just the two
        // below.
        buttons.ClearButtons();
        buttons.AddButton(StandardButtonStyle::Secondary, CommonStrings::ResetText,
                          [this] { ResetAllSelections(); });
        buttons.AddButton(StandardButtonStyle::Primary, CommonStrings::ViewResultsText, [this] {
            // The results are updated while the drawer and its data are still in place; closing
            // comes last. Resetting, by contrast, leaves the drawer open.
            if (Data()->UpdateResultsCallback) Data()->UpdateResultsCallback();
            Close();
        });
    }
    std::vector<SideDrawerTabSection> sections;
    // Empties a section even if its data is absent, so that no sample content of the layout
    // remains, but adds a tab only for a section that is shown. Sorting is prepared first and so
    // gets the first tab.
    const auto prepare = [&](const char* part, const char* icon, const std::string& heading,
                             bool isShown) -> Element& {
        Element& section = Prepare(MustQ(*this, part), heading, isShown);
        if (isShown) sections.push_back({icon, section.shared_from_this()});
        return section;
    };
    Element& order = prepare(SortPart, "inventory_sortingoptions", SortingStrings::SortOptionsText,
                             data.SortData.has_value());
    Element& filters = prepare(FilterPart, "inventory_filteroptions",
                               SortingStrings::FilterRulesText, data.FilterData.has_value());
    // An absent part becomes an empty list and the loop does nothing. The temporary lives until
    // the loop ends.
    for (const auto& group : data.SortData.value_or(std::vector<FilterGroupData>())) {
        AddRadioGroup(order, group);
    }
    for (const auto& group : data.FilterData.value_or(std::vector<FilterGroupData>())) {
        AddCheckboxGroup(filters, group);
    }
    // `TagDataSections` wins if both are set; `TagData` is then ignored.
    if (data.TagDataSections) {
        for (const auto& group : *data.TagDataSections) AddTagData(filters, group);
    } else if (data.TagData) {
        // The heading is put in capitals here because `AddTagData` writes section names as they
        // are, unlike the functions for radio buttons and check boxes.
        AddTagData(filters, {StringUtils::ToUpper(std::string(InventoryStrings::TagsSectionHeader)),
                             *data.TagData});
    }
    // Comes last because the tabs refer to elements in the body, and `sections` is complete only
    // after both calls of `prepare`.
    SetTabSections(sections);
}

void SideDrawerInventoryFilters::AddRadioGroup(Element& into, const FilterGroupData& group) {
    auto& radios = AddInstance<RadioGroup>(into);
    radios.SetTitle(StringUtils::ToUpper(group.SectionName));
    for (const FilterItem& item : group.FilterItems) {
        radios.AddRadio(item.Value, item.Name, item.Icon, item.Callback, item.Subject);
    }
}

void SideDrawerInventoryFilters::AddCheckboxGroup(Element& into, const FilterGroupData& group) {
    AddTitle(into, StringUtils::ToUpper(group.SectionName), "checkbox-label");
    // The title stays outside this container, as its sibling, so the container holds nothing but
    // check boxes.
    Element& section = AddSection(into, "checkbox-section");
    for (const FilterItem& item : group.FilterItems) {
        AddInstance<Checkbox>(section).SetData(item.Value, item.Name, item.Icon, item.Callback,
                                               item.Subject);
    }
}

void SideDrawerInventoryFilters::AddTagData(Element& into, const FilterGroupData& group) {
    AddTitle(into, group.SectionName, "tag-section-label");
    Element& section = AddSection(into, "tag-section");
    section.SetName("tagContainer");
    for (const FilterItem& item : group.FilterItems) {
        auto& tag = AddInstance<Tag>(section);
        tag.Init(item.Name, item.Callback, item.Value, item.Subject);
        // Style and icon are set only if given, so other tags keep their defaults.
        if (item.TagStyle) tag.SetStyle(*item.TagStyle);
        if (!item.Icon.empty()) tag.SetIconAddress(item.Icon);
    }
}

void SideDrawerInventoryFilters::ResetAllSelections() {
    for (auto* const radio : MustQ(*this, SortPart).All<Radio>()) radio->SetValue(false);
    for (auto* const box : MustQ(*this, FilterPart).All<Checkbox>()) box->SetValue(false);
    // Tags are looked up in the filter section because `OnInit` passes that section to
    // `AddTagData`.
    for (auto* const tag : MustQ(*this, FilterPart).All<Tag>()) tag->SetSelected(false);
    // Called after all widgets are cleared, so the opener's reset has the last word over anything
    // the widgets report.
    if (Data()->ResetCallback) Data()->ResetCallback();
}

}  // namespace ui
