#pragma once

struct AdToWatch;

// Gives the reward for a watched video, depending on its placement. Does nothing if the screen that asked for the video
// has closed meanwhile.
struct AdRewardActionHelper {
  // Logs an error for a placement without an action.
  static void Do(const AdToWatch& request);
  // Called when the video has failed. A screen that was waiting for the video continues.
  static void Withhold(const AdToWatch& request);
};
