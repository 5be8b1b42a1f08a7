/*
 * Puts a question box in front of a restart, where only a yes goes on through LeaveRunThen, and
 * returns to the Logo scene once global data is cleared and any realtime client disconnected.
 */
#include "ui/settings/Restart.h"

#include "app/scenes/SceneController.h"
#include "data/GlobalData.h"
#include "data/tables/TableManager.h"
#include "game/dungeon/LeavingEarly.h"
#include "game/realtime/QvClient.h"
#include "ui/framework/UIManager.h"

void AskBeforeRestart(int32_t question, std::function<void()> restart) {
  UIManager::PopupMessageBox(TableManager::GetString(question), EMessageBoxType::ConfirmCancel, [restart](bool yes) {
    if (yes) LeaveRunThen(restart);
  });
}

void RestartFromLogo() {
  GlobalData::Instance().Clear();
  if (QvClient* realtime = QvClient::Instance()) realtime->Disconnect();
  SceneController::LoadScene("Logo");
}
