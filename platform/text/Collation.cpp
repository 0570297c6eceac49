/*
 * Compares UTF-8 texts by the rules of a language through ICU collators. Each Collation holds a
 * shared pointer to rules that are made at first need, one set for each language and way of
 * treating digits, and are then kept for the life of the process.
 */
#include "text/Collation.h"

#include <map>
#include <mutex>
#include <unicode/coll.h>

#include "text/Icu.h"

using icuSupport::require;

struct Collation::Rules {
  std::unique_ptr<const icu::Collator> collator;

  static std::shared_ptr<const Rules> make(std::string_view language, UColAttributeValue digitsByValue) {
    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<icu::Collator> collator(
        icu::Collator::createInstance(icuSupport::locale(language), status));
    require(status);
    // The secondary level compares base letters and accents but stops before letter case: "a"
    // equals "A" and differs from "á".
    collator->setStrength(icu::Collator::SECONDARY);
    collator->setAttribute(UCOL_NUMERIC_COLLATION, digitsByValue, status);
    require(status);
    return std::make_shared<const Rules>(std::move(collator));
  }

  /// The collators for each language are made once; comparing leaves them unchanged.
  static std::shared_ptr<const Rules> shared(std::string_view language, UColAttributeValue digitsByValue) {
    static std::mutex mutex;
    static auto& made =
        *new std::map<std::pair<std::string, UColAttributeValue>, std::shared_ptr<const Rules>>;
    // The lock also covers making, so two threads can't make the same rules twice. If making
    // throws, the entry stays null and the next call tries again.
    std::scoped_lock lock(mutex);
    auto& rules = made[{std::string(language), digitsByValue}];
    if (!rules) rules = make(language, digitsByValue);
    return rules;
  }
};

Collation Collation::likeFileManager(std::string_view language) {
  return Collation(Rules::shared(language, UCOL_ON));
}

Collation Collation::ignoringCase(std::string_view language) {
  return Collation(Rules::shared(language, UCOL_OFF));
}

std::weak_ordering Collation::compare(std::string_view left, std::string_view right) const {
  UErrorCode status = U_ZERO_ERROR;
  const UCollationResult result = rules_->collator->compareUTF8(
      {left.data(), static_cast<int>(left.size())}, {right.data(), static_cast<int>(right.size())}, status);
  require(status);
  return static_cast<int>(result) <=> 0;
}
