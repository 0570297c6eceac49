#pragma once

#include <vector>

#include "views/Geometry.h"

/// A line through the plane, made of straight pieces and cubic curves. It may have several parts.
class Outline {
 public:
  /// Starts a new part. Parts stay open unless they are closed.
  Outline& moveTo(Point point);
  Outline& lineTo(Point point);
  Outline& curveTo(Point end, Point control1, Point control2);
  Outline& close();
  /// Part of a circle, from the end of the line so far or as a new part. In degrees clockwise from the
  /// right; with `to` below `from` it runs the other way.
  Outline& arc(Point center, double radius, double from, double to);
  /// Closed parts of their own.
  Outline& addRect(const Rect& rect);
  Outline& addEllipse(const Rect& bounds);
  /// With smooth corners, whose curve begins gently instead of with a sudden bend.
  Outline& addRoundedRect(const Rect& rect, double radius);

  /// The same line with all that lies in `from` stretched into `to`.
  Outline stretched(const Rect& from, const Rect& to) const;

  struct Step {
    enum class Kind { move, line, curve, close, ellipse };
    Kind kind;
    /// An ellipse has its top left corner in `end` and its size in `control1`.
    Point end = {};
    Point control1 = {};
    Point control2 = {};
    bool operator==(const Step&) const = default;
  };
  const std::vector<Step>& steps() const { return steps_; }

  bool operator==(const Outline&) const = default;

 private:
  /// The next line goes on from the last one.
  bool isOpen() const;

  std::vector<Step> steps_;
};
