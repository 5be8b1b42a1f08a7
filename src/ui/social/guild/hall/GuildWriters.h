#pragma once
#include "ui/framework/Widgets.h"

// A sheet on which one of the guild's texts is written.
class GuildWriter : public Component {
 public:
  // Shows it. `finish` runs once the server has taken the text.
  void Open(std::function<void()> finish);
  virtual void OnSubmit();
  void OnClick_Close();

  FIELDS(Component, _inputField)

 protected:
  virtual void Refresh() = 0;

  Ref<TextInput> _inputField;
  std::string _last_text;  // as it was loaded or sent
  std::function<void()> _eventFinish;
};

// The writer of a text that the guild keeps.
class GuildTextWriter : public GuildWriter {
 public:
  void OnClick_Save();

 protected:
  void Refresh() override;
  virtual const std::string& Kept() const = 0;
  virtual void Send(const std::string& text, std::function<void(bool)> callback) = 0;
};

class UIGuildConfig_WriteGuildIntro final : public GuildTextWriter {
  const std::string& Kept() const override;
  void Send(const std::string& text, std::function<void(bool)> callback) override;
};

class UIGuildConfig_WriteGuildNotice final : public GuildTextWriter {
  const std::string& Kept() const override;
  void Send(const std::string& text, std::function<void(bool)> callback) override;
};

// The writer of a letter to all members. The device remembers the last one.
class UIGuildConfig_WriteGuildMail final : public GuildWriter {
 public:
  void OnSubmit() override;
  void OnClick_Send();
  void OnClick_LoadLastContents();
  void OnClick_ClearContents();

 private:
  void Refresh() override { _last_text = _inputField->GetText(); }
  void LoadLastContents();
};
