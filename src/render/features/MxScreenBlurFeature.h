#pragma once

#include "engine/graphics/Image.h"
#include "render/pipeline/MxScriptableRendererData.h"
#include "toolkit/look/Image.h"

namespace render {

/// The blurred picture of the main camera, as an image for the interface. The picture is rendered
/// in each frame as long as any instance exists. The interface repaints it when it has changed.
class MxBlurredScreen final : public toolkit::Image {
public:
    MxBlurredScreen();
    ~MxBlurredScreen() override;
    MxBlurredScreen(const MxBlurredScreen&) = delete;

    toolkit::Vector2 Size() override;
    std::uint64_t Version() override;
    bool IsLive() const override { return true; }
    cairo_surface_t* Pixels(toolkit::Rect& part) override;

private:
    std::unique_ptr<toolkit::Bitmap> _shown;
    std::uint64_t _version = 0;
};

/// Renders the picture for `MxBlurredScreen`, at an eighth of the screen's size.
class MxScreenBlurFeature final : public MxScriptableRendererFeature {
public:
    MxScreenBlurFeature() : _pass(*this) {}
    void AddRenderPasses(engine::CameraView& view,
                         std::vector<engine::ScenePass*>& passes) override;

private:
    struct Pass final : engine::ScenePass {
        explicit Pass(MxScreenBlurFeature& owner);
        void Execute(engine::CameraView& view) override;

    private:
        MxScreenBlurFeature& _owner;
        engine::Ref<engine::Material> _material;  // of the current frame
        std::array<std::unique_ptr<engine::Texture>, 2> _targets;
    };
    Pass _pass;
};

}  // namespace render
