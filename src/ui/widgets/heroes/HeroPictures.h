#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

class TrovImage;

/// Shows an image of a hero in a `TrovImage`, which can be darkened and desaturated.
class HeroPicture : public VisualElementWithSubscriptions {
public:
    void SetIsUnavailable(bool unavailable);

protected:
    void SetAsset(const std::string& key);
    /// 1 shows the image unchanged, 0 shows it in black.
    void SetLight(float light);
};

/// A hero's logo: the name in its own lettering.
class HeroLogo : public HeroPicture {
public:
    void SetLogoAsset(const std::string& key) { SetAsset(key); }
    void ApplyDarkness(float darkness) { SetLight(1 - darkness); }
};

class HeroPortrait : public HeroPicture {
public:
    void SetHeroAsset(const std::string& key) { SetAsset(key); }
    void SetActive(bool active) { SetLight(active ? 1 : 0.5f); }
    void DarkenPortrait(bool darken) { SetLight(darken ? 0.25f : 1); }
};

}  // namespace ui
