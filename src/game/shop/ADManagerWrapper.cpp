#include "game/shop/ADManagerWrapper.h"

#include "core/ToCome.h"

bool ADManagerWrapper::IsReady() {
  ToCome("the networks of films");
  return false;
}

void ADManagerWrapper::Show(std::function<void(const std::string&, int32_t)> onEnded) {
  ToCome("a film");
  onEnded("", 0);
}
