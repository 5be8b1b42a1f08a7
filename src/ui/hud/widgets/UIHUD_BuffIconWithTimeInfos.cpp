/*
 * Shows the hero's buffs that ask for an icon with a time, by polling them at each fixed step. The
 * list keeps one item per shown buff and reuses items by position, and each item remembers what it
 * shows so that it only writes changes.
 */
#include "app/assets/ResourceManager.h"
#include "core/time/TimeUtils.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/hero/Player.h"
#include "tables/Buff.h"
#include "ui/framework/Widgets.h"

namespace {

// A buff's picture and the time that it has left.
class UIBuffIconWithTime final : public Component {
 public:
  void UpdateInfo(const Buff& buff) {
    const Table_Buff::Values& row = *buff.pTableInfo();
    // The exchange stands first so that the type is remembered even for a buff without an icon;
    // the picture then stays as it was.
    if (std::exchange(_buffType, row._type) != row._type && row._icon != texture::None)
      _imgIcon->SetSprite(ResourceManager::Instance().LoadSprite(row._icon));
    const int32_t seconds = std::max(engine::ToInt32(buff.pRemainTime()), 0);
    if (std::exchange(_remainTime, seconds) != seconds) _textLeftTime->SetText(Utils::GetRemainTimeString_2(seconds));
  }
  FIELDS(Component, _imgIcon, _textLeftTime)

 private:
  Ref<Image> _imgIcon;
  Ref<Text> _textLeftTime;
  EBufType _buffType{};
  // No clamped time equals -1, so the first update writes its text even at 0 seconds.
  int32_t _remainTime = -1;
};
REGISTER_COMPONENT(UIBuffIconWithTime);

// Lists the hero's buffs that run for long, in a grid that is as large as they need.
class UIHUD_BuffIconWithTimeInfos final : public Component {
 public:
  void OnFixedStep() override {
    const Player* hero = Player::Instance();
    if (!hero) return;
    size_t shown = 0;
    for (const auto& buff : hero->pBuffs().pBuffs()) {
      if (!buff->pIsShowBuffIconWithTime()) continue;
      if (shown == _items.size()) AddItem();
      // When a buff ends, those after it move up one item, and UpdateInfo swaps their pictures.
      _items[shown++]->UpdateInfo(*buff);
    }
    // With three items and two buffs left to show, the last item is destroyed.
    for (; _items.size() > shown; _items.pop_back()) _items.back()->object().Destroy();
    _container->SetActive(shown > 0);
  }
  FIELDS(Component, _container, _itemSource)

 private:
  void AddItem() {
    SceneObject& item = Instantiate(*_itemSource, _container.get());
    item.SetActive(true);
    _items.push_back(item.GetComponent<UIBuffIconWithTime>());
  }

  Ref<SceneObject> _container, _itemSource;
  std::vector<Ref<UIBuffIconWithTime>> _items;
};
REGISTER_COMPONENT(UIHUD_BuffIconWithTimeInfos);

}  // namespace
