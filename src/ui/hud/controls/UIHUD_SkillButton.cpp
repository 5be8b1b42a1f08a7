/*
 * Draws a skill on its button: SetSkill sets the picture, and ShowState then updates lock, fill
 * and colour from the hero's present state.
 */
#include "ui/hud/controls/UIHUD_SkillButton.h"

#include "app/assets/ResourceManager.h"
#include "app/scenes/Scenes.h"
#include "data/GlobalColors.h"
#include "engine/value/TextFormat.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/hero/Player.h"
#include "game/hero/skills/HeroSkills.h"

REGISTER_COMPONENT(UIHUD_SkillButton);

void UIHUD_SkillButton::SetSkill(const SkillInfo* skill) {
  const auto picture = skill ? ResourceManager::Instance().LoadSprite(skill->_baseInfo->_icon) : nullptr;
  for (const Ref<Image>& image : {_back, _cover}) {
    image->SetSprite(picture);
    image->object().SetActive(picture != nullptr);
  }
  _block->SetActive(!skill);
  _lock->SetActive(false);
}

void UIHUD_SkillButton::ShowState(Player& hero, const SkillInfo& skill) {
  const HeroStatus& status = *hero.pHeroStatus();
  const bool is_locked = HeroSkills::IsAboveLevel(skill);
  _lock->SetActive(is_locked);
  // A locked skill shows only the level it needs; fill and colour stay as they were.
  if (is_locked)
    return _lock->GetComponentInChildren<Text>()->SetText(engine::Format("Lv {0}", skill._baseInfo->_require_level));

  if (skill._remainTime > 0) {
    // The fill grows as time runs out: 3 of 12 seconds remaining gives 0.75.
    _cover->fill = skill._coolTime > 0 ? std::clamp(1 - skill._remainTime / skill._coolTime, 0.0f, 1.0f) : 0;
  } else if (std::exchange(_cover->fill, 1) != 1) {
    // Plays as a cool-down ends. The exchange above has set the fill to 1, so later calls skip
    // this.
    engine::TweenValue<float>(_cover.get(), 0, 1, 0.5f, [this](float shine) { _cover->effects.shine = shine; });
  }

  // In these cases the mana is not compared and the picture stays white.
  const bool is_free = IsInVillage() || !skill._activeInfo || status._mana_zero;
  _cover->color = is_free || status._mp >= HeroSkills::ManaCost(hero, skill) ? GlobalColors::White : GlobalColors::Gray;
}
