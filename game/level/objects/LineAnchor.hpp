#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

#include <string_view>
#include <vector>

// One end of a line through the air. Start and end pieces with the same `index` are linked in `onStart`, whatever their
// order, and the object between them is created below the end piece.
class LineAnchor : public engine::Behaviour {
public:
  bool isStartPiece = false;
  engine::Vector3 lineOrigin;  // offset from the piece to the end of the line
  std::int32_t index = 0;

  std::vector<engine::Ref<LineAnchor>> myEndPieces;  // only for a start piece
  engine::Vector3 startPosition;                     // only for an end piece, once it is linked
  engine::Vector3 realPosition;                      // the end of the line in the world

  // Both pieces of a pair return the same line.
  engine::Vector3 GetStartPosition() const;
  engine::Vector3 GetEndPosition() const;
  // Returns the point of the line at the z of `origin`, or its start if the line does not extend along z.
  engine::Vector3 GetPositionRelative(const engine::Vector3& origin) const;

  // Updates `realPosition`, after the track has turned.
  void takePosition();
  // Links a start piece to the matching end pieces that it is not linked to yet.
  void CheckEndPieces();
  static void AddLine(LineAnchor& start, LineAnchor& end);

  void onStart() override;
  void onDisable() override;

  FIELDS(isStartPiece, lineOrigin, index)

protected:
  // The data that all lines of one class share.
  struct Kind {
    std::string_view templatePath;
    // Makes a new copy of the template reach from `from` to `to`.
    void (*stretch)(engine::Transform& instance, const engine::Vector3& from, const engine::Vector3& to);
    std::string_view startNotSet, endIsStart;  // error messages
    std::vector<engine::Ref<LineAnchor>> startPieces{}, endPieces{};
  };
  virtual Kind& kind() const = 0;
};
