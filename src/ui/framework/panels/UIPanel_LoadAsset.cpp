/*
 * Shows progress as a bar and a text, worked out from byte counts where a total is given and from
 * a plain fraction otherwise.
 */
#include "ui/framework/panels/UIPanel_LoadAsset.h"

#include "engine/value/TextFormat.h"

REGISTER_COMPONENT(UIPanel_LoadAsset);

void UIPanel_LoadAsset::SetLoadingInfoText(std::string text) { _text_info->SetText(std::move(text)); }

void UIPanel_LoadAsset::UpdateProgress(float progress, int64_t downloadedbytes, int64_t totalbytes) {
  std::string text;
  if (totalbytes > 0) {
    // Byte counts override the `progress` argument: 512000 of 2048000 fills a quarter and reads
    // 25%.
    progress = static_cast<float>(static_cast<double>(downloadedbytes) / static_cast<double>(totalbytes));
    text = engine::Format("{0:N0}Kb / {1:N0}Kb - {2:N0}%", downloadedbytes / 1024, totalbytes / 1024, progress * 100);
  } else if (progress > 0) {
    text = engine::Format("{0:N0} %", progress * 100);
  }
  _image_progress->fill = progress;
  // With no total and no progress the text is empty, which clears what stood there.
  _text_progress->SetText(std::move(text));
}
