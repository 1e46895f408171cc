#pragma once

// Forward declarations for headers that only store or pass recorded runs.
namespace Quennet::GhostData {
class GhostDataReader;
class GhostDataRecorder;
}  // namespace Quennet::GhostData

using Quennet::GhostData::GhostDataReader;
using Quennet::GhostData::GhostDataRecorder;
