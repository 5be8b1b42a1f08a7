/*
 * Reads the channel configuration and decides from it whether to show a notice and whether this
 * device may play. Flags count as set only when their text is exactly "true". FindLoginGate puts
 * maintenance before the version, for which it relies on RequiredVersion.
 */
#include "app/logo/LoginState.h"
#include "core/GameUtils.h"
#include "core/ScriptExtensions.h"
#include "core/UtilsChance.h"
#include "core/time/TimeUtils.h"
#include "data/GlobalData.h"
#include "data/tables/TableManager.h"
#include "engine/device/Device.h"
#include "engine/storage/Preferences.h"
#include "engine/value/Unicode.h"
#include "records/Channel.h"

using namespace engine;

static std::string NoticeKey(ELanguage language) {
  switch (language) {
    case ELanguage::Korean: return "notice";
    case ELanguage::English: return "noti_en";
    case ELanguage::Japanese: return "noti_jp";
    case ELanguage::Chinese_Simplified: return "noti_zhcn";
    case ELanguage::Chinese_Traditional: return "noti_zhtw";
    // An empty key means that there is no notice in this language; LoginNotice then stops before
    // it reads any dates.
    default: return {};
  }
}

bool MustNoticeStay(const DBCMS& channel) { return channel.Config("notice_stays") == "true"; }

std::optional<std::string> LoginNotice(const DBCMS& channel) {
  const std::string key = NoticeKey(TableManager::pLanguageType());
  if (channel.Config("notice") != "true" || key.empty()) return std::nullopt;
  const auto from = DateTime::Parse(channel.Config(key + "_from")), to = DateTime::Parse(channel.Config(key + "_to"));
  const int32_t now = Utils::GetCurrentTimestamp();
  // Both ends of the period count as inside it. A date that cannot be parsed hides the notice.
  if (!from || !to || now < GameUtils::ToTimestamp(*from) || now > GameUtils::ToTimestamp(*to)) return std::nullopt;
  // English reads "noti_en", "noti_en_from" and "noti_en_to". Korean needs a text key of its own,
  // since "notice" is already the switch for all languages.
  const std::string& text = channel.Config(key == "notice" ? "notice_contents" : key);
  if (MustNoticeStay(channel)) return text;
  // Put away for good, until a notice of another length comes.
  const int32_t seen = Engine::Current().Get<Preferences>().GetInt("NOTICE_LENGTH");
  if (seen == static_cast<int32_t>(TextLength(text))) return std::nullopt;
  return text;
}

int32_t RequiredVersion(const DBCMS& channel) {
  switch (Engine::Current().Get<Device>().PlatformId()) {
    case Device::Platform::Android: return ScriptExtensions::AsInt(channel.Config("version_android"));
    case Device::Platform::Ios: return ScriptExtensions::AsInt(channel.Config("version_ios"));
    // No version reaches this, so on other platforms the gate is Version.
    default: return INT32_MAX;
  }
}

LoginGate FindLoginGate(const DBCMS& channel) {
  // Testers pass maintenance, but the version check still holds for them.
  const bool is_tester = Utils::NamesThisDevice(channel.Config("tester")) || Utils::IsInternalTester();
  if (channel.Config("maintenance") == "true" && !is_tester) return LoginGate::Maintenance;
  return RequiredVersion(channel) > GlobalData::Instance()._version ? LoginGate::Version : LoginGate::Open;
}
