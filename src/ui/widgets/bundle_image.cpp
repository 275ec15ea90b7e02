#include "ui/widgets/bundle_image.h"

#include "engine/core/field_table.h"
#include "game/core/loading/common_context.h"

namespace Vornholt::UI {

using Game::Core::CommonContext;

namespace {
static_assert(Engine::Registered<BundleImage, BundleSprite>);
}

void BundleImage::OnWake() {
    originalType_ = Type();
    if (CommonContext::Current().AssetBundlesLoaded()) return UseBundleSprite();
    if (originalType_ == ImageType::Tiled) SetType(ImageType::Simple);  // a tiny stand-in would need countless tiles
    bundlesLoaded_ = CommonContext::Current().OnAssetBundlesLoaded.Subscribe([this] { UseBundleSprite(); });
}

void BundleImage::UseBundleSprite() {
    bundlesLoaded_.Reset();
    SetType(originalType_);
    SetSprite(CommonContext::Current().GetSpriteFromBundle(Ref<Engine::Sprite>(Sprite())));
}

void BundleSprite::OnWake() { Sprite = CommonContext::Current().GetSpriteFromBundle(Sprite); }

}  // namespace Vornholt::UI
