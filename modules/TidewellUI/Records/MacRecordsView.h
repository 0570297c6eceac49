#pragma once

#include <functional>
#include <set>

#include "TidewellUI/Records/MacRecordsScreenText.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/Binding.h"
#include "views/View.h"

/// The history of cleanups: a month, the records of one of its days, and how far both can be trusted.
struct MacRecordsView {
  MacRecordsScreenText text;
  bool isExportEnabled = true;
  /// Nothing until the user has picked something.
  Binding<std::optional<MacRecordsScreenText::CalendarSelection>> selection;
  /// Those of records on other days stay in it.
  Binding<std::set<Uuid>> expandedEntryIDs;
  TidewellCopy copy;
  std::function<void()> onExport;

  View body(ViewContext& context) const;

 private:
  View header() const;
  View monthCard() const;
  View dayPane(ViewContext& context, size_t limit) const;
  View skipped() const;
  View compact(ViewContext& context) const;
};
