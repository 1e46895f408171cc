#pragma once

struct AdToWatch;

// What a video is good for, by its placement. Nothing comes of one whose screen has closed meanwhile.
struct AdRewardActionHelper {
  // A placement without an action is logged.
  static void Do(const AdToWatch& request);
  // The video has failed: a screen that stands still for it goes on.
  static void Withhold(const AdToWatch& request);
};
