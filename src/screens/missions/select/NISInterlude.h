#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "trov/assets/fighting/common/panels/panels.fwd.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace toolkit {
struct PointerEvent;
}

namespace ui {

class TrovImage;
class TrovRadialnputMeter;

/// Shows a comic. Each tap reveals the next text or panel; a long press skips the rest. The
/// children of "panels-art-holder" are the places for the panels on a page, and those of
/// "panels-text-holder", above them, the places for their texts.
class NISInterlude final : public VisualElementWithSubscriptions {
public:
    using Panel = trov::assets::fighting::common::panels::ComicStripPanel;
    using PanelText = trov::assets::fighting::common::panels::ComicStripPanelText;
    using Panels = std::vector<std::shared_ptr<const Panel>>;

    static constexpr int MaxPanelsOnScreen = 4;

    /// Called once, when the comic has been read or skipped.
    std::function<void()> OnInterludeCompleteCallback;

    /// Starts the comic with the first panel.
    void StartInterlude(Panels panels);
    void SkipInterlude();

protected:
    void Bind() override;

private:
    Element& Place(const char* holder, int panel);
    void HideAllPanels();
    void ShowPanel(int index);
    void AddText(Element& place, const Panel& panel, const PanelText& text);
    void Beckon();
    void RevealArt();
    void RevealText();
    void Advance();

    void Press(const toolkit::PointerEvent& down);
    void MoveMeter(const toolkit::PointerEvent& pointer);
    void Release();

    Panels _panels;
    int _panel = 0;             // index of the current panel
    int _texts = 0;             // number of its texts that are revealed
    bool _isArtToCome = false;  // only the caption of the first panel is revealed
    bool _isHeld = false;
    TrovRadialnputMeter* _meter = nullptr;
    Animation _reveal{*this}, _beckon{*this};
};

}  // namespace ui
