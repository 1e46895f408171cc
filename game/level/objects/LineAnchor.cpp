/*
 * Joins start anchors to end anchors of the same index by a stretched template. Each anchor works
 * out its position and enters the list of its kind; whichever of a pair starts later brings about
 * the match, so the order of starting does not matter. The getters then give the ends of the line
 * or a point on it.
 */
#include "game/level/objects/LineAnchor.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/framework/resources/ResourceJobs.hpp"
#include "game/level/blocks/Block.hpp"

#include <algorithm>
#include <cmath>

COMPONENT(LineAnchor, engine::Behaviour);

void LineAnchor::onStart() {
  takePosition();
  (isStartPiece ? kind().startPieces : kind().endPieces).push_back(this);
  if (isStartPiece) return CheckEndPieces();
  for (const engine::Ref<LineAnchor> start : kind().startPieces)
    if (start) start->CheckEndPieces();
}

void LineAnchor::onDisable() { std::erase(isStartPiece ? kind().startPieces : kind().endPieces, engine::Ref(this)); }

void LineAnchor::takePosition() {
  const engine::Ref<Block> block = getComponentInParents<Block>();
  realPosition = transform().position() + (block ? block->transform().rotation() * lineOrigin : lineOrigin);
  for (const engine::Ref<LineAnchor> end : myEndPieces)
    if (end) end->startPosition = realPosition;
}

void LineAnchor::CheckEndPieces() {
  if (!isStartPiece) return;
  // Null entries must go first, because the loop reads each end without a test. The search in
  // `myEndPieces` prevents a second line when a later end starts another scan.
  std::erase(kind().endPieces, nullptr);
  for (const engine::Ref<LineAnchor> end : kind().endPieces)
    if (end->index == index && std::ranges::find(myEndPieces, end) == myEndPieces.end()) AddLine(*this, *end);
}

void LineAnchor::AddLine(LineAnchor& start, LineAnchor& end) {
  start.myEndPieces.push_back(end);
  end.startPosition = start.realPosition;
  // Copies the positions, so the stretch does not depend on the anchors when it runs.
  const auto stretch = [stretch = start.kind().stretch, from = start.realPosition, to = end.realPosition](
                           engine::Ref<engine::Transform> instance) { stretch(*instance, from, to); };
  ResLoadBase::_instance->myJobQueue.AddToQueue(std::make_shared<TemplateLoad>(
      ResLoadBase::LoadBundleAssetAsync<engine::Transform>(start.kind().templatePath, ResLoadBase::TemplateExtension),
      end.transform(),
      stretch));
}

engine::Vector3 LineAnchor::GetStartPosition() const {
  if (isStartPiece) return realPosition;
  if (startPosition.length() > 0.00001f) return startPosition;
  Log::WriteError(kind().startNotSet);
  return realPosition;
}

engine::Vector3 LineAnchor::GetEndPosition() const {
  if (!isStartPiece || myEndPieces.empty() || !myEndPieces.front()) return realPosition;
  if (!myEndPieces.front()->isStartPiece) return myEndPieces.front()->realPosition;
  Log::WriteError(kind().endIsStart);
  return realPosition;
}

engine::Vector3 LineAnchor::GetPositionRelative(const engine::Vector3& origin) const {
  const engine::Vector3 start = GetStartPosition(), way = GetEndPosition() - start;
  // Finds the point of the line at the z of `origin`, without clamping. On a line from z 10 to 30,
  // a z of 15 lies a quarter of the way. A line with almost no extent in z gives its start, which
  // avoids a division by zero.
  return std::abs(way.z) < 0.00001f ? start : start + way * ((origin.z - start.z) / way.z);
}
