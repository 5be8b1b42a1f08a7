#pragma once
#include "ui/framework/Widgets.h"

class HeroStatus;

// One member of the party: its place, whether it leads, and its bars.
class UIHUD_Party_Member final : public Component {
 public:
  void ShowPlace(int32_t index, bool is_leader);
  // None shows both bars full.
  void ShowStatus(const HeroStatus* status);
  void ShowOil(float oil);

  int32_t _player_id = 0;  // of whom it shows; 0 while it is free
  FIELDS(Component, _text_name, _imgIndex, _imgLeader, _imgHp, _imgMp, _imgLantern)

  Ref<Text> _text_name;

 private:
  std::vector<Ref<SceneObject>> _imgIndex;
  Ref<SceneObject> _imgLeader;
  Ref<Image> _imgHp, _imgMp, _imgLantern;
};

// The members of the hero's party, and the question whether all shall leave through the portal.
class UIHUD_Party final : public Component {
 public:
  void OnHudShowed();
  void CloseMemberInfos();
  // Asks for ten seconds.
  void AskForPortal();

  void OnClick_Collapsed();
  void OnClick_PopupManageParty();
  void OnBtn_PortalAccept() { Answer(1); }
  void OnBtn_PortalRefusal() { Answer(2); }

  void OnFrame() override;
  FIELDS(Component, _titleObj, _arrawImageRectTransform, _uiMembers, _portalAnswer, _portalAnswerTime)

 private:
  void UpdateMembers();
  void ShowBars(UIHUD_Party_Member& row, std::string_view clientID);
  void Answer(int32_t answer);
  void EndQuestion();

  Ref<SceneObject> _titleObj, _arrawImageRectTransform, _portalAnswer;
  std::vector<Ref<UIHUD_Party_Member>> _uiMembers;
  Ref<Image> _portalAnswerTime;
  bool _isCollapsed = true;  // for all its name, the rows show while it is set
};
