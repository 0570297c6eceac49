#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "views/Color.h"
#include "views/Outline.h"
#include "views/View.h"

class QPainter;

/// Somewhere to draw freely, from the top left corner.
class Canvas {
 public:
  explicit Canvas(QPainter& painter, Point placeInWindow = {})
      : painter_(painter), placeInWindow_(placeInWindow) {}

  /// Where the canvas' top left corner stands in its window.
  Point placeInWindow() const { return placeInWindow_; }

  /// With hard edges: neighbouring squares meet without a seam.
  void fill(const Rect& rect, Color color);
  void fill(const Outline& outline, Color color);
  /// With round ends and corners.
  void stroke(const Outline& outline, Color color, double width);

 private:
  QPainter& painter_;
  Point placeInWindow_;
};

/// Takes the room it is offered and draws in it. Decoration: nothing of it is read out.
View canvas(std::function<void(Canvas&, Size)> draw);

/// Pixels, for what lies outside of the windows: icons and files.
class Image {
 public:
  struct Pixels;

  /// Draws `size` points, each `scale` pixels wide, on a clear ground.
  static Image drawn(Size size, const std::function<void(Canvas&)>& draw, double scale = 1);
  explicit Image(std::shared_ptr<const Pixels> pixels) : pixels_(std::move(pixels)) {}

  int width() const;
  int height() const;
  Color at(int x, int y) const;
  /// True when every pixel is the same.
  bool operator==(const Image& other) const;
  /// The bytes of a PNG file.
  std::string png() const;
  const Pixels& pixels() const { return *pixels_; }

 private:
  std::shared_ptr<const Pixels> pixels_;
};
