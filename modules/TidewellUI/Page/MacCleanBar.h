#pragma once

#include <variant>
#include <vector>

#include "TidewellUI/Page/MacCleanRingContent.h"
#include "views/View.h"

enum class MacCleanBarPart { used, freed, track };

/// What a piece of the bar stands for; its colour follows from that.
using MacCleanBarSegmentKind = std::variant<MacCheckBundle, MacSystemDataReducer, MacCleanBarPart>;

/// A share of the whole bar.
struct MacCleanBarPiece {
  MacCleanBarSegmentKind kind = {};
  double fraction = 0;

  /// From left to right. Without any, there is one empty piece.
  static std::vector<MacCleanBarPiece> pieces(const MacCleanRingContent& content);

  bool operator==(const MacCleanBarPiece&) const = default;
};

/// The same in points.
struct MacCleanBarSegment {
  MacCleanBarSegmentKind kind = {};
  double width = 0;

  /// Fills `width` together with the gaps between them. None becomes too short to be seen as long as there
  /// is room for all.
  static std::vector<MacCleanBarSegment> segments(const MacCleanRingContent& content, double width);

  bool operator==(const MacCleanBarSegment&) const = default;
};

/// The row of capsules in the clean card. Decoration: the card says in words what it shows.
struct MacCleanBarView {
  MacCleanRingContent content;
  double height;

  View body(ViewContext& context) const;
};
