/*
 * Compares a layout full of text widgets with its expected picture. FillTexts puts sample content
 * into widgets that it finds by name or type, and the spinner follows in a step of its own. The
 * samples mix German and Japanese, links to keywords, and values in different states. The lookups
 * are used directly, so the layout must contain the widgets named here.
 */
#include "toolkit/controls/Label.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/texts/AnimatedValueLabel.h"
#include "ui/widgets/texts/ComicBurst.h"
#include "ui/widgets/texts/KeywordsTesting.h"
#include "ui/widgets/texts/LineHeightLabel.h"
#include "ui/widgets/texts/Requirement.h"
#include "ui/widgets/texts/RichTextElement.h"
#include "ui/widgets/texts/RuneSetBonusRow.h"
#include "ui/widgets/texts/StatElement.h"
#include "ui/widgets/texts/TimerLabel.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {
namespace {

using namespace std::chrono_literals;

// Covers keyword links, coloured text, tags and change indicators, in German with spaces between
// the words and in Japanese without them.
void FillRichTexts(toolkit::Element& widgets) {
    widgets.Q<RichTextElement>("german")->SetRichText(
        "Setzt das Ziel 5 s lang in [Brand](keyword:burn), wenn der dritte Schlag trifft. "
        "<color=#79FFFF>Ein Treffer in den Rücken</color> bringt dazu [Betäubung](keyword:stun).");
    widgets.Q<RichTextElement>("japanese")
        ->SetRichText(
            "三発目の攻撃が当たると、相手を5秒間[燃焼](keyword:burn)させる。背後から当たると"
            "[気絶](keyword:stun)も付与する。");
    widgets.Q<RichTextElement>("changes")->SetRichText(
        "[Nahkampf](tag:melee) [+15 %](changeIndicator:upgrade) Schaden, "
        "[Stufe 3](changeIndicator:oversurge)");
    // Sets what the rows share: with 2 as the current count, the active row stands at 2 of 2 and
    // the inactive one at 2 of 4.
    const auto setRow = [&](const char* name, RuneSetBonusRowData data) {
        data.StatusStyle = ActivityStatusStyle::COLOR;
        data.ProgressCurrent = 2;
        widgets.Q(name)->Q<RuneSetBonusRow>()->SetData(std::move(data));
    };
    setRow("active", {.IconAddress = "icon-rewards-bottle-3",
                      .Title = "Hafenwacht",
                      .Subtitle = "2 Runen",
                      .ProgressTotal = 2,
                      .BonusIsActive = true,
                      .Description = "Leben +10 %"});
    setRow("inactive", {.IconAddress = "icon-rewards-bottle-3",
                        .Title = "Hafenwacht",
                        .Subtitle = "4 Runen",
                        .ProgressTotal = 4,
                        .Description = "Angriffe setzen in [Brand](keyword:burn)"});
    // One requirement is met, one is open with a keyword and a status, and a Japanese one is open
    // without a status.
    widgets.Q<RequirementList>()->SetData({{true, "Erreiche Stufe 10", ""},
                                           {false, "Setze Gegner in [Brand](keyword:burn)",
                                            "<color=#86FFCC>3</color><color=#B5D3FF>/5</color>"},
                                           {false, "ストーリーの第三章をすべてクリアする", ""}});
}

void FillTexts(toolkit::Element& widgets) {
    FillRichTexts(widgets);
    TrovTooltipData hint;
    hint.Title = "Betäubung";
    hint.Description =
        "Kann weder angreifen noch blocken.\nEndet mit dem nächsten [Brand](keyword:burn) oder "
        "nach 3 s.";
    hint.Position = UIPosition::Bottom;
    // The data comes before Show, because the placement reads the position from it.
    widgets.Q<TrovBasicTooltip>()->SetData(hint);
    widgets.Q<TrovBasicTooltip>()->Show(*widgets.Q("inactive"));
    // Both rows count from the same moment, so that their timers have equal expiries.
    const auto now = AvailabilityWindow::ServerNow();
    for (const char* const row : {"timers", "ribbons"}) {
        // The timers are addressed by index, so each row needs at least four of them in this
        // order.
        const auto timers = widgets.Q(row)->All<TimerLabel>();
        timers[0]->SetTimerData({now + 29h, TimerLabelState::ACTIVE});
        timers[1]->SetTimerData({now + 12min, TimerLabelState::URGENT, "Noch"});
        timers[2]->SetTimerData({now + 72h, TimerLabelState::LOCKED});
        timers[3]->SetTimerData({now, TimerLabelState::EXPIRED, "", "", "Vorbei"});
    }
    widgets.Q<TimerText>()->SetTimeDuration(2h + 5min);
    const auto setStat = [&](const char* name, const StatElementData& data) {
        widgets.Q(name)->Q<StatElement>()->SetData(data);
    };
    // This isn't a percentage, so it is cut to 12900 before it is formatted.
    setStat("health", {12900.7f, "Leben", "icon-stat-health"});
    setStat("critical", {12.5f, "会心率", "icon-stat-crit", true});
    // Without a title, the element doesn't get the class that makes room for one.
    setStat("speed", {87, {}, "icon-stat-speed"});
    auto& outlined = *widgets.Q<OutlinedLabel>();
    outlined.SetFontSize(26);
    outlined.SetText("x12 Treffer");
    auto& value = *widgets.Q<AnimatedValueLabel>();
    value.SetValue("1840", true);
    auto& increase = *value.Q<toolkit::Label>("increase-label");
    // The label is filled, made visible and moved by hand, so that it has a fixed look in the
    // picture.
    increase.SetText("+40");
    increase.InlineStyle().SetOpacity(1);
    increase.SetTransformPosition({8, -16, 0});
    const auto power = std::make_shared<TeamPowerData>();
    power->SetPower(18240);
    power->SetLabel("Teamstärke");
    widgets.Q<TeamPower>()->SetDataSource(power);
    widgets.Q<LineHeightLabel>("lines")->SetText(
        "Die Runen eines Satzes wirken zusammen. Was sie bringen, steht bei jeder von ihnen.\n"
        "同じセットのルーンは一緒に効果を発揮する。");
    auto& burst = *widgets.Q<ComicBurst>();
    burst.SetLabel(burst.GetLabel());
    const auto show = burst.Show();
    // Freezes the burst at 0.8 s, so that the picture doesn't depend on the moment when it is
    // taken.
    show->Goto(0.8f);
    show->Pause();
}

/// The spinner is added last, because it rotates from the moment when it is created.
void AddSpinner(toolkit::Element& widgets) {
    widgets.Q("spinner")->Add(
        UserInterface::Current().Documents().Layout("Spinner")->Instantiate());
}

TEST(TextPictures, MatchTheirPicture) {
    // Lives until the end of the test, because the samples refer to keywords such as burn and
    // stun.
    const TestKeywords keywords;
    EXPECT_TRUE(LooksAsItShould("ui/widgets/texts", "Texts", FillTexts, 0.5f, AddSpinner));
}

}  // namespace
}  // namespace ui
