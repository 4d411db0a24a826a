/*
 * Fills a panel that describes one buff. SetBuffData writes the texts and the icon, rebuilds the
 * list of those the buff is activated for, and keeps the duration. ShowDuration turns that
 * duration into a running countdown, a number of fights or nothing, and runs again on each attach,
 * because Dispose drops the countdown but not the duration. Most parts are optional in the layout
 * and are skipped if absent.
 */
#include "ui/widgets/items/BuffInfo.h"

#include "platform/assets/StandardPresentables.h"
#include "toolkit/controls/Label.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/texts/RichTextElement.h"
#include "zek/services/buffs/common/buffs.pb.h"

namespace ui {

namespace {

// An empty result, for a buff of unknown origin, makes SetBuffData hide the source label.
std::string SourceOf(const BuffItemData& data) {
    return data.Origin ? Name(data.Origin->presentable()) : "";
}

}  // namespace

void BuffInfo::SetBuffData(const BuffItemData& data,
                           const std::vector<std::string>& activatedForIcons,
                           const std::vector<std::string>& activatedForTags) {
    WriteText(*this, "BuffName", data.Name);
    if (auto* const icon = Q<TrovImage>("Icon")) icon->SetImage(data.IconAddress);
    if (auto* const text = TryQFromInstance<RichTextElement>(*this, "BuffDescription")) {
        text->SetRichText(data.Description, "rich-plaintext");
    }
    if (auto* const source = Q<toolkit::Label>("SourceText")) {
        source->SetText(SourceOf(data));
        SetVisible(source, !source->Text().empty());
    }
    ShowActivatedFor(activatedForIcons, activatedForTags);
    // Kept because OnAttach shows the duration again without new data.
    _duration = data.Duration;
    ShowDuration();
}

void BuffInfo::ShowActivatedFor(const std::vector<std::string>& icons,
                                const std::vector<std::string>& tags) {
    SetVisible(Q("ActivatedForHolder"), !icons.empty() || !tags.empty());
    Element* const container = Q("ActivatedForIconContainer");
    if (!container) return;
    // Removes the entries of the previous buff, since the panel can be filled repeatedly. Icons
    // come first, then tags.
    container->Clear();
    for (const std::string& key : icons) {
        const auto icon = std::make_shared<TrovImage>();
        icon->SetName("iconModifier");
        icon->AddClass("buff-info__hero");
        icon->SetImage(key);
        container->Add(icon);
    }
    for (const std::string& text : tags) {
        WriteText(AddInstance(*container, "buffInfoTag"), "BuffTagText", text);
    }
}

void BuffInfo::ShowDuration() {
    // The old countdown must go first. Otherwise it could go on writing to the label after the new
    // buff has a number of fights or no end at all.
    _countdown = nullptr;
    auto* const left = Q<toolkit::Label>("TimeLeft");
    // A duration with neither a time nor a value, such as an endless one, hides the container just
    // like a missing duration.
    const bool ends = _duration && (_duration->has_time() || _duration->has_value());
    SetVisible(Q("TimeContainer"), ends);
    if (!ends || !left) return;
    if (_duration->has_value()) {
        const auto fights = static_cast<int32_t>(_duration->value().duration_remaining());
        // 1 takes the fixed singular text; other numbers, such as 2, are put into the plural one.
        left->SetText(fights == 1 ? std::string(MissionStrings::DurationInOneFight)
                                  : StringUtils::Format(MissionStrings::DurationInFights, fights));
        return;
    }
    _countdown = std::make_unique<CountdownLabelController>(*left);
    _countdown->Start(base::ToUtcTime(_duration->time().end_time()));
}

void BuffInfo::Dispose() {
    // The countdown was given a reference to the label, so it is dropped before the base class
    // disposes of the element.
    _countdown = nullptr;
    VisualElementWithSubscriptions::Dispose();
}

}  // namespace ui
