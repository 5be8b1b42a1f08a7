#pragma once
#include "game/modes/ModeManager.h"
#include "game/village/SharedPlaceManager.h"

enum class EFieldStageState : int32_t { None, Enter, Play, ChangeField };

// Runs the scene of a shared field: open country without a map of its own, in which the hero walks among other players
// and the realtime server's monsters. Nothing in the game leads there; who wants to sets `_init_field_stage_no` and
// loads the scene "FieldStage".
class FieldStageManager final : public ModeManager<EFieldStageState, SharedPlaceManager> {
 public:
  static FieldStageManager* Instance() { return dynamic_cast<FieldStageManager*>(SharedPlaceManager::Instance()); }

  // The field to open. With 0 the scene leads back to the village.
  static inline int32_t _init_field_stage_no = 0;

  void OnStarted() override;

 private:
  void InitStates();
  void WriteChatLine(const PlayerEvent::Chat& chat, bool isOldChat) override;
  std::optional<engine::Vec2> FindPlace(int32_t room_id, float x) const override;
};

// Marks the scenery of a field.
class FieldMap final : public engine::Component {};
