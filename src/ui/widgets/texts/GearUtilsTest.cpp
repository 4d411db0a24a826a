/*
 * Checks the rows that BuildRuneSetBonusRows makes for a rune, by comparing a text dump of the
 * elements. A small inline document supplies the row layout, so the expected dumps depend only on
 * the parts declared here. Each case parses a gear template from text, adds an equipping hero and
 * a piece count, puts the rows into a panel and dumps them after a short run.
 */
#include "ui/widgets/texts/GearUtils.h"

#include <gtest/gtest.h>

#include "heroes/gears/GearWithState.h"
#include "platform/testing/Parse.h"
#include "toolkit/controls/Documents.h"
#include "toolkit/controls/Dump.h"
#include "ui/foundation/InterfaceTesting.h"

namespace ui {
namespace {

TEST(GearUtils, ShowsOneTierPerRow) {
    TestInterface test;
    const auto row = test.Interface.Documents().Parse(R"(
        <ui:Document>
          <RuneSetBonusRow>
            <ui:Label name="title"/><ui:Label name="subtitle"/><RichTextElement name="description"/>
            <ui:Label name="progress-current"/>
          </RuneSetBonusRow>
        </ui:Document>)",
                                                      "row");
    const auto show = [&](const std::string& config, const std::string& hero, int pieces) {
        heroes::GearWithState::Values values;
        values.Template = std::make_shared<const heroes::GearWithState::Template>(
            platform::Parse<heroes::GearWithState::Template>(config));
        values.Equip.EquipId = hero;
        values.GearSetPieceCount = pieces;
        const heroes::GearWithState rune(
            "r", std::make_shared<const heroes::GearWithState::Values>(values));
        const auto rows = GearUtils::BuildRuneSetBonusRows(rune, *row);
        test.Interface.PanelOf({}).Root().Add(rows);
        test.RunSeconds(0.1f);
        return toolkit::DumpContent(*rows);
    };
    const std::string set = R"(gear_set {presentable {name_localized {translated: 'Harbour'}}
        tiers {pieces: 2 buffs {templates {presentable {description_localized {translated: 'A'}}}}}
        tiers {pieces: 4}})";
    // An empty template has no set, which gives a single label instead of rows.
    EXPECT_EQ(show("", "", 0), "ui:Label .trov-paragraph-sm \"No set bonus.\"\n");
    // Three pieces reach the tier of 2 but not that of 4, so the first row is active and the
    // second isn't. The second tier has no buffs, hence its empty description and the absent
    // "with-description".
    EXPECT_EQ(show(set, "hero", 3), R"(ui:Element
  ui:TemplateInstance
    RuneSetBonusRow .with-progress .with-description .bonus-active .activity-color
      ui:Label #title "Harbour"
      ui:Label #subtitle "2-piece"
      RichTextElement #description
        ui:Element .rich-text__line
          RichTextSegmentPlaintext
            ui:Label #label "A"
      ui:Label #progress-current "3"
  ui:TemplateInstance
    RuneSetBonusRow .with-progress .bonus-inactive .activity-color
      ui:Label #title "Harbour"
      ui:Label #subtitle "4-piece"
      RichTextElement #description
      ui:Label #progress-current "3"
)");
    // Without an equipping hero the rows leave out the progress, though the set has tiers.
    EXPECT_EQ(show(set, "", 0).find("with-progress"), std::string::npos);
}

}  // namespace
}  // namespace ui
