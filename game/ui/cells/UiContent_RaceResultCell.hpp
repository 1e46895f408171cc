#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"

#include <string>
#include <string_view>

namespace engine {
class Animator;
class Image;
class Label;
class Sprite;
}  // namespace engine

// A runner in the list of results.
class UiContent_RaceResultCell : public engine::Behaviour {
public:
  engine::Ref<engine::Label> racerNameText;
  engine::Ref<engine::Label> endTimeText;
  engine::Ref<engine::Image> potrait;
  engine::Ref<engine::SceneObject> likeIcon;
  engine::Ref<engine::Animator> anim;  // states "RaceResultCell_You", "RaceResultCell_Opponent"
  engine::Ref<engine::Label> likeText;
  FIELDS(racerNameText, endTimeText, potrait, likeIcon, anim, likeText)

  void SetRunnerName(std::string_view name);
  void SetPotrait(const engine::Asset<engine::Sprite>& sprite);
  void SetEndTime(float seconds);
  // The icon is visible only if there is no bonus.
  void SetBonusLikes(std::int32_t likes);
  void SetState(bool isPlayer, bool isFail);
  // The cell slides in from the left, by a change of its pivot.
  void WaitOutsideOfScreen();
  void DoMotion(float duration, float overshoot);

  static std::string EndTimeText(float seconds);          // "42:37", "1:23:45"; the last part is hundredths of a second
  static std::string PrefixInteger(std::int32_t number);  // "+3"

private:
  void setPivotX(float x);
};
