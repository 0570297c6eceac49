#include "foundation/Path.h"

#include <algorithm>

#include "foundation/VisibleText.h"
#include "foundation/WebAddress.h"

namespace {

std::string_view withoutTrailingSlashes(std::string_view path) {
  while (path.size() > 1 && path.ends_with('/')) path.remove_suffix(1);
  return path;
}

/// Calls `use` for each name between the separators.
template <class Use>
void forEachName(std::string_view path, Use use) {
  for (size_t start = 0; start < path.size();) {
    const size_t end = std::min(path.find('/', start), path.size());
    if (end > start) use(path.substr(start, end - start));
    start = end + 1;
  }
}

bool staysPlainInUrl(unsigned char byte) {
  return (byte >= '0' && byte <= '9') || (byte >= 'A' && byte <= 'Z') || (byte >= 'a' && byte <= 'z')
         || (byte != 0 && std::string_view("/-._~!$&'()*+,=:@").contains(static_cast<char>(byte)));
}

}  // namespace

Path Path::standardized() const {
  std::vector<std::string_view> kept;
  forEachName(bytes_, [&](std::string_view name) {
    if (name == ".") return;
    const bool canGoUp = !kept.empty() && kept.back() != "..";
    if (name != ".." || (!canGoUp && !isAbsolute())) {
      kept.push_back(name);
    } else if (canGoUp) {
      kept.pop_back();
    }
  });
  std::string text = isAbsolute() ? "/" : "";
  for (std::string_view name : kept) {
    if (!text.empty() && text.back() != '/') text += '/';
    text += name;
  }
  return Path(std::move(text));
}

std::vector<std::string_view> Path::components() const {
  std::vector<std::string_view> all;
  if (isAbsolute()) all.push_back(std::string_view(bytes_).substr(0, 1));
  forEachName(bytes_, [&](std::string_view name) { all.push_back(name); });
  return all;
}

std::string_view Path::name() const {
  const std::string_view path = withoutTrailingSlashes(bytes_);
  return path == "/" ? path : path.substr(path.rfind('/') + 1);
}

std::string_view Path::extension() const {
  const std::string_view whole = name();
  const size_t dot = whole.rfind('.');
  return dot == 0 || dot == std::string_view::npos ? std::string_view() : whole.substr(dot + 1);
}

Path Path::parent() const {
  const std::string_view path = withoutTrailingSlashes(bytes_);
  const size_t slash = path.rfind('/');
  if (slash == std::string_view::npos) return Path();
  return Path(std::string(withoutTrailingSlashes(path.substr(0, std::max<size_t>(slash, 1)))));
}

Path Path::operator/(std::string_view name) const {
  std::string path;
  path.reserve(bytes_.size() + 1 + name.size());
  path = bytes_;
  if (!path.empty() && path.back() != '/') path += '/';
  return Path(path += name);
}

bool Path::holds(const Path& other) const {
  return *this == other || strictlyHolds(other);
}

bool Path::strictlyHolds(const Path& other) const {
  return relativeName(other).has_value();
}

std::optional<std::string_view> Path::relativeName(const Path& other) const {
  std::string_view rest = other.bytes_;
  if (bytes_.empty() || !rest.starts_with(bytes_)) return std::nullopt;
  rest.remove_prefix(bytes_.size());
  if (bytes_.back() != '/') {
    if (!rest.starts_with('/')) return std::nullopt;
    rest.remove_prefix(1);
  }
  if (rest.empty()) return std::nullopt;
  return rest;
}

std::string Path::display() const {
  return visibleText(bytes_);
}

std::string Path::fileUrl() const {
  constexpr std::string_view digits = "0123456789ABCDEF";
  std::string url = "file://";
  url.reserve(url.size() + bytes_.size() + 8);
  for (const char character : bytes_) {
    const auto byte = static_cast<unsigned char>(character);
    if (staysPlainInUrl(byte)) {
      url += character;
    } else {
      url += {'%', digits[byte >> 4], digits[byte & 15]};
    }
  }
  return url;
}

std::optional<Path> Path::fromFileUrl(std::string_view url) {
  constexpr std::string_view scheme = "file://";
  if (!url.starts_with(scheme)) return std::nullopt;
  url.remove_prefix(scheme.size());
  if (url.starts_with("localhost/")) url.remove_prefix(std::string_view("localhost").size());
  url = url.substr(0, url.find_first_of("?#"));
  if (!url.starts_with('/')) return std::nullopt;

  const auto path = percentDecoded(url);
  if (!path || path->contains('\0')) return std::nullopt;
  return Path(std::string(withoutTrailingSlashes(*path)));
}
