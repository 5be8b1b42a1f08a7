#pragma once
#include "ui/framework/Widgets.h"

// The window that shows how far start-up is. UIManager::ShowLoadAssetProgress shows it.
class UIPanel_LoadAsset final : public Component {
 public:
  static constexpr float DELAY_TWEEING = 0.5f;  // seconds that a full bar stays to be seen

  void SetLoadingInfoText(std::string text);
  // In bytes if there are any to come, else 0 to 1.
  void UpdateProgress(float progress, int64_t downloadedbytes = 0, int64_t totalbytes = 0);

  void OnCreated() override { UpdateProgress(0); }
  FIELDS(Component, _image_progress, _text_progress, _text_info)

 private:
  Ref<Image> _image_progress;
  Ref<Text> _text_progress, _text_info;
};
