/*
 * Shows how text comes out in each weight and design, with digits of one width, and wrapped or
 * cut. textsPage picks its words by language once and uses them throughout, so that samples differ
 * in their font and not in what they say. A Line puts the font's name before its sample. Nothing
 * here keeps state.
 */
#include "Pages.h"
#include "Section.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/Views.h"

namespace {

/// A text with the name of its font before it.
struct Line {
  std::string name;
  Font font;
  std::string words;

  View body(ViewContext& context) const {
    // The name gets a column of fixed width, so all samples start at the same place. The width
    // grows with the text size, as the name in it does.
    return hstack({.alignment = Alignment::firstTextBaseline, .spacing = 16},
                  text(name) | tidewellFont({11})
                      | frame({.width = scaledFontSize(80, context), .alignment = Alignment::leading}),
                  text(words) | tidewellFont(font));
  }
};

}  // namespace

View textsPage(AppLanguage language) {
  const TidewellCopy copy{language};
  const std::string title = copy.text("기록 무결성", "Caches and logs");
  const std::string sentence = copy.text("휴지통으로 옮겨요. 휴지통을 비워야 공간이 늘어나요.",
                                         "Moves to Trash. Space comes back only after you empty the Trash.");
  // Makes one Line for each pair of name and font. The words are the same in all, in English
  // "Caches and logs 1,024.5 GB", so letters, digits and punctuation can be compared.
  const auto samples = [&](std::vector<std::pair<std::string, Font>> fonts) {
    return vstack({.alignment = Alignment::leading}, forEach(fonts, [&](const auto& font) {
                    return Line{font.first, font.second, title + " 1,024.5 GB"};
                  }));
  };
  // The two sums have equally many characters, but one is full of narrow ones and the other of
  // eights and zeros: aligned at the trailing edge, their points and commas line up only if all
  // digits are equally wide. The width of 260 is what forces the sentence to wrap, and the path,
  // which has no spaces, to be cut in its middle.
  return vstack({.alignment = Alignment::leading},
                section("Weights", samples({{"regular", {16}},
                                            {"medium", {16, Weight::medium}},
                                            {"semibold", {16, Weight::semibold}},
                                            {"bold", {16, Weight::bold}}})),
                section("Designs", samples({{"standard", {16}},
                                            {"rounded", {16, Weight::medium, FontDesign::rounded}},
                                            {"rounded, bold", {28, Weight::bold, FontDesign::rounded}},
                                            {"monospaced", {16, Weight::regular, FontDesign::monospaced}},
                                            {"serif", {16, Weight::regular, FontDesign::serif}}})),
                section("Digits of one width", vstack({.alignment = Alignment::trailing, .spacing = 2},
                                                      text("1,111.1 GB"), text("8,080.8 GB"))
                                                   | tidewellFont({16}) | equalWidthDigits()),
                section("Wrapped, and cut to one line",
                        vstack({.alignment = Alignment::leading}, text(sentence),
                               text(sentence) | lineLimit(1, Truncation::middle),
                               text("~/Library/Caches/com.example.a-very-long-name/Data")
                                   | lineLimit(1, Truncation::middle))
                            | tidewellFont({14}) | frame({.width = 260, .alignment = Alignment::leading})));
}
