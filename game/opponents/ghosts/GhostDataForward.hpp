#pragma once

// For headers that only hold or pass recorded runs.
namespace Quennet::GhostData {
class GhostDataReader;
class GhostDataRecorder;
}  // namespace Quennet::GhostData

using Quennet::GhostData::GhostDataReader;
using Quennet::GhostData::GhostDataRecorder;
