#pragma once

enum class Weight { regular, medium, semibold, bold };

/// `standard` is the interface's own face. Where a script has no face of the wanted design, the
/// standard one stands in.
enum class FontDesign { standard, rounded, monospaced, serif };

struct Font {
  double size = 13;
  Weight weight = Weight::regular;
  FontDesign design = FontDesign::standard;

  bool operator==(const Font&) const = default;
};
