/*
 * Shows the points of a row on the victory road and gives access to its height and position, read
 * from the RectTransform at each call. The map has two sizes, full scale and `smallSize`, set at
 * once or by an animation.
 */
#include "game/ui/cells/UiContent_VictoryRoadCell.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/util/text/NumberText.hpp"

using engine::RectTransform;
using engine::Vector3;

COMPONENT(UiContent_VictoryRoadCell, engine::Behaviour);

void UiContent_VictoryRoadCell::SetPoints(std::int32_t trophies) {
  points = trophies;
  pointsText->setText(NumberText::grouped(points));
}

float UiContent_VictoryRoadCell::Height() const { return getComponent<RectTransform>()->height(); }
void UiContent_VictoryRoadCell::SetHeight(float height) { getComponent<RectTransform>()->setHeight(height); }
float UiContent_VictoryRoadCell::AnchoredPosY() const { return getComponent<RectTransform>()->anchoredPosition().y; }
// Whether the image's object is switched on is the only record of a reward, so hiding it also
// changes this answer.
bool UiContent_VictoryRoadCell::hasReward() const { return rewardImage->object().activeSelf(); }

// Sets the scale outright, so repeated calls do not shrink the map further.
void UiContent_VictoryRoadCell::SetSizeSmall() { mapImage->transform().setLocalScale(Vector3::one * smallSize); }
void UiContent_VictoryRoadCell::SetSizeBig() { mapImage->transform().setLocalScale(Vector3::one); }
void UiContent_VictoryRoadCell::ShrinkMap() {
  engine::scaleTo(&mapImage->transform(), Vector3::one * smallSize, sizeChangeDur);
}
void UiContent_VictoryRoadCell::ExpandMap() { engine::scaleTo(&mapImage->transform(), Vector3::one, sizeChangeDur); }
