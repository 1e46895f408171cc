#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

#include <string_view>
#include <vector>

// One end of a line through the air. Start and end pieces of the same index find each other before their first frame,
// in whatever order they come, and the thing between them is built below the end piece.
class LineAnchor : public engine::Behaviour {
public:
  bool isStartPiece = false;
  engine::Vector3 lineOrigin;  // from the piece to where the line hangs
  std::int32_t index = 0;

  std::vector<engine::Ref<LineAnchor>> myEndPieces;  // of a start piece
  engine::Vector3 startPosition;                     // of an end piece, once it is linked
  engine::Vector3 realPosition;                      // where the line hangs

  // Both pieces of a pair give the same line.
  engine::Vector3 GetStartPosition() const;
  engine::Vector3 GetEndPosition() const;
  // Its point at the z of `origin`; its start if it does not lead along z.
  engine::Vector3 GetPositionRelative(const engine::Vector3& origin) const;

  // Takes `realPosition` anew, after the track has turned.
  void takePosition();
  // A start piece links the end pieces that it lacks.
  void CheckEndPieces();
  static void AddLine(LineAnchor& start, LineAnchor& end);

  void onStart() override;
  void onDisable() override;

  FIELDS(isStartPiece, lineOrigin, index)

protected:
  // What the lines of one class share.
  struct Kind {
    std::string_view templatePath;
    // Makes a fresh copy of the template reach from one point to the other.
    void (*stretch)(engine::Transform& instance, const engine::Vector3& from, const engine::Vector3& to);
    std::string_view startNotSet, endIsStart;  // errors
    std::vector<engine::Ref<LineAnchor>> startPieces{}, endPieces{};
  };
  virtual Kind& kind() const = 0;
};
