#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>

/// Names for the cases of an `enum class` that starts at 0 and has no gaps. The names are the raw
/// values that files and settings hold. Declare one table beside the enumeration:
///
///     enum class CleanupSafety { safe, caution, manualReview };
///     constexpr auto enumNames(CleanupSafety) { return caseNames("safe", "caution", "manualReview"); }
template <class... Names>
constexpr auto caseNames(Names... names) {
  return std::array<std::string_view, sizeof...(Names)>{names...};
}

template <class E>
concept NamedEnumeration = std::is_enum_v<E> && requires(E value) { enumNames(value); };

/// Whether the enumeration has a case of this value. The compiler writes those that have none as "(E)3".
template <auto value>
constexpr bool isCase() {
  const std::string_view text = __PRETTY_FUNCTION__;
  return text[text.find_last_not_of("0123456789]")] != ')';
}

/// The table of an enumeration. One that lacks a name, or has one too many, doesn't compile.
template <NamedEnumeration E>
constexpr auto namesOfCases = [] {
  constexpr auto names = enumNames(E{});
  static_assert(isCase<static_cast<E>(names.size() - 1)>(), "there are more names than cases");
  static_assert(!isCase<static_cast<E>(names.size())>(),
                "a case has no name, and those behind it bear wrong ones");
  return names;
}();

template <NamedEnumeration E>
constexpr std::string_view rawValue(E value) {
  return namesOfCases<E>[static_cast<size_t>(value)];
}

/// The case of that exact name, or nothing.
template <NamedEnumeration E>
constexpr std::optional<E> fromRawValue(std::string_view name) {
  for (size_t index = 0; index < namesOfCases<E>.size(); ++index)
    if (namesOfCases<E>[index] == name) return static_cast<E>(index);
  return std::nullopt;
}

/// Every case, in the order of declaration.
template <NamedEnumeration E>
constexpr auto allCases() {
  constexpr size_t count = namesOfCases<E>.size();
  return []<size_t... index>(std::index_sequence<index...>) {
    return std::array<E, count>{static_cast<E>(index)...};
  }(std::make_index_sequence<count>{});
}

/// An `enum class` that files hold as its numbers, which may have gaps. List its cases beside it:
///
///     enum class SpaceLevel { roomy = 0, caution = 1, low = 2 };
///     constexpr auto numberedCases(SpaceLevel) {
///       return std::array{SpaceLevel::roomy, SpaceLevel::caution, SpaceLevel::low};
///     }
template <class E>
concept NumberedEnumeration = std::is_enum_v<E> && requires(E value) { numberedCases(value); };

/// The case of that number, or nothing.
template <NumberedEnumeration E>
constexpr std::optional<E> fromNumber(std::int64_t number) {
  for (const E value : numberedCases(E{}))
    if (std::to_underlying(value) == number) return value;
  return std::nullopt;
}
