#pragma once

#include "engine/ui/Label.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/persistence/save/DataHandlerBase.hpp"

// A main behaviour for scenes that a test puts together. It keeps the error reports instead of sending them.
class TestMain : public MainBase {
public:
  struct Report {
    std::string message;
    std::string stack;
    std::string metadata;  // "name=value " for each
  };
  std::vector<Report> reports;
  std::vector<IgnoreApplicationPauseReason> stuckPauses;
  int escapes = 0;

  static engine::Ref<TestMain> create() { return engine::SceneObject::create("Main")->addComponent<TestMain>(); }

  void makeErrorDialog() {
    errorMessageHolder = engine::SceneObject::create("Error", &transform());
    errorMessageHolder->setActive(false);
    errorMsgHeaderText =
        engine::SceneObject::create("Header", &errorMessageHolder->transform())->addComponent<engine::Label>();
    errorMsgText = engine::SceneObject::create("Text", &errorMessageHolder->transform())->addComponent<engine::Label>();
  }
  std::vector<std::string> messages() const {
    std::vector<std::string> all;
    for (const Report& report : reports) all.push_back(report.message);
    return all;
  }
  // Returns the header and the text of the error dialog, or an empty text while it is hidden.
  std::string shownError() const {
    return errorMessageHolder->activeSelf() ? errorMsgHeaderText->text() + "|" + errorMsgText->text() : "";
  }

  void SendErrorMessageToServerImpl(std::int32_t,
      std::string_view message,
      std::string_view stack,
      const std::vector<std::string>& names,
      const std::vector<std::string>& values) override {
    Report report{std::string(message), std::string(stack), {}};
    for (std::size_t i = 0; i < names.size(); ++i) report.metadata += names[i] + "=" + values[i] + " ";
    reports.push_back(std::move(report));
  }
  void HandleEscapeButton() override { ++escapes; }
  void OnIgnoreApplicationPauseStuck(IgnoreApplicationPauseReason reason) override { stuckPauses.push_back(reason); }
};

// Save data that is never written. Counts the saves instead.
class TestData : public DataHandlerBase {
public:
  int saves = 0;
  void savePlayerData(const SaveOptions&) override { ++saves; }
};
