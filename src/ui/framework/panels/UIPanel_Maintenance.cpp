/*
 * Picks a random character picture once at the start and offers a button to the community page
 * when the settings have an address for it.
 */
#include "engine/device/Device.h"
#include "engine/storage/Settings.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/framework/UISound.h"

namespace {

// The villages are closed: somebody from there keeps the player company.
class UIPanel_Maintenance final : public UIPanel_Base {
 public:
  UIPanel_Maintenance() { pTweenFade(false); }

  void OnStarted() override {
    // Stands before the early return, so that the button is right even without any sprites.
    _btn_cafe->SetActive(!CommunityPage().empty());
    // An empty list leaves the layout's own picture and is never indexed.
    if (_sprite_npc.empty()) return;
    const int32_t index = engine().random.Range(0, static_cast<int32_t>(_sprite_npc.size()));
    _npc->SetSprite(_sprite_npc[static_cast<size_t>(index)]);
    // Has to follow SetSprite, because the size is taken from the sprite in place.
    _npc->SetNativeSize();
  }

  void OnClick_OpenCafe() {
    PlayButtonSound();
    engine().Get<engine::Device>().OpenUrl(CommunityPage());
  }

  FIELDS(UIPanel_Base, _npc, _sprite_npc, _btn_cafe)

 private:
  const std::string& CommunityPage() const { return engine().Get<engine::Settings>().Text("community_url"); }

  Ref<Image> _npc;
  Ref<SceneObject> _btn_cafe;
  std::vector<engine::SpritePointer> _sprite_npc;
};
REGISTER_COMPONENT(UIPanel_Maintenance);
OPERATIONS(UIPanel_Maintenance, OnClick_OpenCafe);

}  // namespace
