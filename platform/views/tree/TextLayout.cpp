#include "views/tree/TextLayout.h"

#include <QFile>
#include <QFontDatabase>
#include <QFontMetricsF>
#include <algorithm>
#include <cmath>
#include <deque>
#include <unordered_map>
#include <vector>

#include "propertylist/Bundle.h"

namespace views {

namespace {

/// The form that Han characters have in a language.
struct HanForm {
  const char* name;
  /// The toolkit remembers the faces behind the first one by that and this hint alone, so each form
  /// needs a hint of its own.
  QFont::StyleHint hint;

  static HanForm of(const std::string& language) {
    if (language == "ja") return {"JP", QFont::System};
    if (language == "zh-Hans") return {"SC", QFont::SansSerif};
    if (language == "zh-Hant") return {"TC", QFont::Fantasy};
    return {"KR", QFont::AnyStyle};
  }
};

QStringList faces(FontDesign design, const QString& han) {
  const QString sans = "Noto Sans CJK " + han;
  switch (design) {
    case FontDesign::standard:
      return {"Inter", sans, "DejaVu Sans"};
    case FontDesign::rounded:
      return {"NanumSquareRound", sans, "DejaVu Sans"};
    case FontDesign::monospaced:
      return {"JetBrains Mono", "Noto Sans Mono CJK " + han, "DejaVu Sans Mono"};
    case FontDesign::serif:
      return {"DejaVu Serif", "Noto Serif CJK " + han, sans};
  }
  return {};
}

/// The rounded face comes with the program: its package would change the font of the whole desktop.
void loadOwnFaces() {
  for (const char* weight : {"R", "B", "EB"}) {
    const Path file =
        Bundle::main().resources() / "fonts" / (std::string("NanumSquareRound") + weight + ".ttf");
    QFontDatabase::addApplicationFont(QFile::decodeName(file.c_str()));
  }
}

QFont::Weight toolkitWeight(const Font& font) {
  // The rounded face is drawn lighter than the others.
  const bool isLight = font.design == FontDesign::rounded;
  switch (font.weight) {
    case Weight::regular:
      return QFont::Normal;
    case Weight::medium:
      return isLight ? QFont::Bold : QFont::Medium;
    case Weight::semibold:
      return isLight ? QFont::Bold : QFont::DemiBold;
    case Weight::bold:
      return isLight ? QFont::ExtraBold : QFont::Bold;
  }
  return QFont::Normal;
}

/// The rounded face has less room above its letters than below. With this much more, lines of it stand as
/// far from what is above them as from what is below.
double headroom(const TextLook& look, const QFont& font) {
  return look.font.design == FontDesign::rounded ? 0.12 * font.pixelSize() : 0;
}

/// Gives the narrower digits more room on both sides. The toolkit can't ask a face for its tabular
/// figures.
struct EqualWidthDigits {
  /// What the line has to begin with.
  double indent = 0;
  QList<QTextLayout::FormatRange> formats = {};

  static EqualWidthDigits in(const QString& text, const QFont& font);
};

EqualWidthDigits EqualWidthDigits::in(const QString& text, const QFont& font) {
  const QFontMetricsF metrics(font);
  double widest = 0;
  for (char digit = '0'; digit <= '9'; ++digit)
    widest = std::max(widest, metrics.horizontalAdvance(QChar(digit)));

  // What to add behind each character.
  EqualWidthDigits digits;
  std::vector<double> room(static_cast<size_t>(text.size()));
  for (size_t index = 0; index < room.size(); ++index) {
    const QChar character = text[static_cast<qsizetype>(index)];
    if (character < '0' || character > '9') continue;
    const double missing = widest - metrics.horizontalAdvance(character);
    room[index] += missing / 2;
    (index > 0 ? room[index - 1] : digits.indent) += missing / 2;
  }

  for (size_t index = 0; index < room.size(); ++index) {
    if (room[index] < 0.01) continue;
    QFont wider = font;
    wider.setLetterSpacing(QFont::AbsoluteSpacing, room[index]);
    QTextCharFormat format;
    format.setFont(wider);
    digits.formats.append({static_cast<int>(index), 1, format});
  }
  return digits;
}

bool isHangul(QChar character) {
  return character >= QChar(0xAC00) && character <= QChar(0xD7A3);
}
bool isHiragana(QChar character) {
  return character >= QChar(0x3041) && character <= QChar(0x309F);
}
/// A letter of Japanese or Chinese, which have no blanks between words.
bool isWide(QChar character) {
  return character.isLetter() && character >= QChar(0x3041) && character <= QChar(0x9FFF);
}

/// Whether what stands on both sides of a space belongs together: a number and what it counts, and in French
/// a mark and its word.
bool isTogether(QStringView before, QStringView after) {
  if (before.isEmpty() || after.isEmpty()) return false;
  return before.back() == u'«' || QStringView(u"»:;?!…").contains(after.front())
         || (before.back().isDigit() && after.front().isLetter());
}

/// Whether a reader would let a line end before the character at `place`.
bool isGoodEnd(QStringView text, qsizetype place, bool isJapanese) {
  const QChar before = text[place - 1], after = text[place];
  if (before == ' ') return !isTogether(text.left(place - 1), text.mid(place));
  if (after == u'（') return true;
  if (!isWide(before) && !isWide(after)) return false;
  if (QStringView(u"、。，；：！？）」”・").contains(before)) return isWide(after) || after == '/';
  // Japanese phrases end in hiragana, and the next one begins with other letters. Behind some hiragana it is
  // the second half of a verb, as in 読み取る.
  if (isJapanese)
    return isHiragana(before) && isWide(after) && !isHiragana(after)
           && !QStringView(u"いきしちひびみりぎえけせねべめれげおご").contains(before);
  return isWide(before) && isWide(after);
}

/// The last good end in `text` from `last` down to `first`, or 0.
qsizetype goodEnd(QStringView text, qsizetype first, qsizetype last, bool isJapanese) {
  for (qsizetype place = last; place > std::max<qsizetype>(first, 0); --place)
    if (isGoodEnd(text, place, isJapanese)) return place;
  return 0;
}

/// Ends a line earlier when it would end inside a Korean or Japanese word, which the toolkit doesn't keep
/// together, or between a number and its unit.
void endBetweenWords(QTextLine& line, const QString& text, bool isJapanese) {
  const int start = line.textStart(), end = start + line.textLength();
  if (end >= text.size()) return;
  const QChar before = text[end - 1], after = text[end];
  const bool isInJapanese = isJapanese && isWide(before) && isWide(after);
  // As in the commands "/help" and "truncate -s".
  const bool beginsWord = (before == '/' || before == '-') && (end < 2 || !text[end - 2].isLetterOrNumber());
  const bool isMendable =
      isInJapanese || beginsWord || before == ' ' || (isHangul(before) && isHangul(after));
  if (!isMendable || isGoodEnd(text, end, isJapanese)) return;
  // Without blanks, a short line would look worse than a cut phrase.
  const int first = isInJapanese ? start + line.textLength() * 2 / 3 : start;
  if (const qsizetype earlier = goodEnd(text, first, end - 1, isJapanese))
    line.setNumColumns(static_cast<int>(earlier) - start);
}

class Typesetter {
 public:
  Typesetter(const TextLook& look, double width) : look_(look), width_(width) {}

  std::shared_ptr<const TextLayout> layOut() {
    QString text = QString::fromStdString(look_.text);
    text.replace('\n', QChar::LineSeparator);
    QFont font = toolkitFont(look_.font, look_.language);
    font.setUnderline(look_.isUnderlined);
    set(text, font);
    giveLastWordCompany(text, font);
    if (look_.smallestScale < 1 && layout_->lines.lineCount() > 1) {
      const double natural = naturalWidth(text, font);
      const double scale = std::max(look_.smallestScale, width_ / natural);
      font.setPixelSize(std::max(1, static_cast<int>(std::floor(font.pixelSize() * scale))));
      set(text, font);
    }
    if (look_.limit.lines > 0 && layout_->lines.lineCount() > look_.limit.lines) cut(text, font);
    return layout_;
  }

 private:
  bool isJapanese() const { return look_.language == "ja"; }

  /// Takes the word before it to the last line when one word would stand alone there.
  void giveLastWordCompany(const QString& text, const QFont& font) {
    const int count = layout_->lines.lineCount();
    if (count < 2) return;
    const int last = layout_->lines.lineAt(count - 1).textStart();
    const int former = layout_->lines.lineAt(count - 2).textStart();
    const bool isBehindBlank = text[last - 1] == ' ';
    const bool isAlone =
        isBehindBlank ? text.indexOf(' ', last) < 0 : isWide(text[last]) && text.size() - last <= 2;
    if (!isAlone) return;
    const qsizetype companion = goodEnd(text, former, last - (isBehindBlank ? 1 : 2), isJapanese());
    // Nor may the line before it end up with one word.
    if (companion == 0 || (isBehindBlank && text.indexOf(' ', former) == companion - 1)) return;

    lastLineStart_ = static_cast<int>(companion);
    set(text, font);
    lastLineStart_ = 0;
    if (layout_->lines.lineCount() > count) set(text, font);
  }

  void set(const QString& text, const QFont& font) {
    layout_ = std::make_shared<TextLayout>();
    QTextLayout& lines = layout_->lines;
    lines.setText(text);
    lines.setFont(font);
    lines.setCacheEnabled(true);
    QTextOption option;
    option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    option.setUseDesignMetrics(true);
    // All languages of ours run from left to right. By itself a line would follow the name that it begins
    // with, and after an Arabic one the parts of a path would change their places.
    option.setTextDirection(Qt::LeftToRight);
    lines.setTextOption(option);
    double indent = 0;
    if (look_.hasEqualWidthDigits) {
      const EqualWidthDigits digits = EqualWidthDigits::in(text, font);
      lines.setFormats(digits.formats);
      indent = digits.indent;
    }
    lines.beginLayout();
    double top = 0;
    double widest = 0;
    for (QTextLine line = lines.createLine(); line.isValid(); line = lines.createLine()) {
      line.setLineWidth(std::isfinite(width_) ? width_ - indent : 1e6);
      endBetweenWords(line, text, isJapanese());
      const int columns = lastLineStart_ - line.textStart();
      if (columns > 0 && columns < line.textLength()) line.setNumColumns(columns);
      // On a whole point, so that texts and symbols of one row are moved alike when they are painted.
      if (top == 0) {
        layout_->firstBaseline = std::round(line.ascent() + headroom(look_, font));
        top = layout_->firstBaseline - line.ascent();
      }
      line.setPosition({indent, top});
      top += line.height();
      widest = std::max(widest, indent + line.naturalTextWidth());
      indent = 0;
    }
    lines.endLayout();
    layout_->size = {std::ceil(widest), std::ceil(top)};
    if (std::isfinite(width_)) layout_->size.width = std::min(layout_->size.width, std::max(width_, widest));
    align();
  }

  void align() {
    if (look_.alignment == Alignment::leading) return;
    const double share = look_.alignment == Alignment::trailing ? 1 : 0.5;
    for (int index = 0; index < layout_->lines.lineCount(); ++index) {
      QTextLine line = layout_->lines.lineAt(index);
      line.setPosition({(layout_->size.width - line.naturalTextWidth()) * share, line.position().y()});
    }
  }

  double naturalWidth(const QString& text, const QFont& font) {
    const double width = std::exchange(width_, unlimited);
    set(text, font);
    width_ = width;
    return std::max(1.0, layout_->size.width);
  }

  /// Keeps the lines before the last one allowed, and shortens all that follows into that one.
  void cut(const QString& text, const QFont& font) {
    const int start = layout_->lines.lineAt(look_.limit.lines - 1).textStart();
    QString rest = text.mid(start);
    rest.replace(QChar::LineSeparator, ' ');
    const auto mode = look_.limit.truncation == Truncation::middle ? Qt::ElideMiddle : Qt::ElideRight;
    // Widened digits need more room than the metrics know of: try again with less.
    for (double room = width_; room > 0; room -= std::max(1.0, width_ * 0.02)) {
      set(text.left(start) + QFontMetricsF(font).elidedText(rest, mode, room), font);
      if (layout_->lines.lineCount() <= look_.limit.lines) break;
    }
    layout_->isCut = true;
  }

  const TextLook& look_;
  double width_;
  int lastLineStart_ = 0;
  std::shared_ptr<TextLayout> layout_;
};

struct Key {
  TextLook look;
  double width;
  bool operator==(const Key&) const = default;
};

struct KeyHash {
  size_t operator()(const Key& key) const {
    return std::hash<std::string>{}(key.look.text) ^ std::hash<double>{}(key.width) * 31
           ^ std::hash<double>{}(key.look.font.size) * 17;
  }
};

}  // namespace

const QFont& toolkitFont(const Font& font, const std::string& language) {
  // Copies of one font share what the toolkit had to look up for it, which takes longer than most
  // texts do.
  struct Made {
    Font font;
    std::string language;
    QFont made;
  };
  static std::deque<Made> all;
  if (all.empty()) loadOwnFaces();
  const auto known = std::ranges::find_if(
      all, [&](const Made& one) { return one.font == font && one.language == language; });
  if (known != all.end()) return known->made;
  QFont made;
  const HanForm han = HanForm::of(language);
  made.setFamilies(faces(font.design, han.name));
  made.setStyleHint(han.hint);
  made.setPixelSize(std::max(1, static_cast<int>(std::lround(font.size))));
  made.setWeight(toolkitWeight(font));
  made.setHintingPreference(QFont::PreferNoHinting);
  return all.emplace_back(font, language, std::move(made)).made;
}

std::shared_ptr<const TextLayout> TextLayout::of(const TextLook& look, double width) {
  // Two generations: what the newer one lacks is taken over from the older one when asked for.
  constexpr size_t mostInGeneration = 2000;
  static std::unordered_map<Key, std::shared_ptr<const TextLayout>, KeyHash> recent;
  static std::unordered_map<Key, std::shared_ptr<const TextLayout>, KeyHash> former;
  if (std::isfinite(width)) {
    // Most texts need one line, whose layout serves every width that holds it.
    auto whole = of(look, unlimited);
    if (whole->size.width <= width) return whole;
  }
  Key key = {look, width};
  if (const auto found = recent.find(key); found != recent.end()) return found->second;
  if (recent.size() >= mostInGeneration) former = std::exchange(recent, {});
  const auto old = former.find(key);
  auto layout = old != former.end() ? old->second : Typesetter(look, width).layOut();
  recent.emplace(std::move(key), layout);
  return layout;
}

}  // namespace views
