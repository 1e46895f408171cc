#pragma once

#include "engine/scene/Behaviour.hpp"

namespace engine {
class Image;
class Label;
}  // namespace engine

// A row of the victory road.
class UiContent_VictoryRoadCell : public engine::Behaviour {
public:
  float smallSize = 0.75f;      // scale of the map in its small size
  float sizeChangeDur = 0.75f;  // seconds
  engine::Ref<engine::Label> pointsText;
  engine::Ref<engine::Image> mapImage;
  engine::Ref<engine::Label> mapText;
  engine::Ref<engine::Label> raceIndexText;
  engine::Ref<engine::SceneObject> likesNote;   // tells that likes open the race
  engine::Ref<engine::SceneObject> rewardCard;  // parent of the next three
  engine::Ref<engine::Image> rewardImage;
  engine::Ref<engine::Label> rewardTopText;
  engine::Ref<engine::Label> rewardBottomText;
  std::int32_t points = 0;
  bool isTierGadgets = false;
  bool hasEvent = false;
  engine::Ref<engine::SceneObject> checkbox;
  engine::Ref<engine::SceneObject> eventObject;
  engine::Ref<engine::SceneObject> specialEventObject;
  FIELDS(smallSize,
      sizeChangeDur,
      pointsText,
      mapImage,
      mapText,
      raceIndexText,
      rewardCard,
      rewardImage,
      rewardTopText,
      rewardBottomText,
      points,
      isTierGadgets,
      hasEvent,
      checkbox,
      eventObject,
      specialEventObject,
      likesNote)

  void SetPoints(std::int32_t trophies);
  float Height() const;
  void SetHeight(float height);
  float AnchoredPosY() const;
  bool hasReward() const;

  // Change the size of the map: the first two at once, the others within `sizeChangeDur`.
  void SetSizeSmall();
  void SetSizeBig();
  void ShrinkMap();
  void ExpandMap();

  void SetIsChecked(bool on) { checkbox->setActive(on); }
  void SetIsEvent(bool on) { eventObject->setActive(on); }
  void SetIsSpecialEvent(bool on) { specialEventObject->setActive(on); }
};
