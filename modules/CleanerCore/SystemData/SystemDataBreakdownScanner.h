#pragma once

#include <functional>

#include "CleanerCore/SystemData/SystemDataPiece.h"
#include "foundation/HostFolders.h"

/// What to do about folders that may hold the data of other apps.
enum class SystemDataMeasurementScope {
  withoutOtherAppData,  ///< They are held back and not even looked for.
  everything,
  otherAppDataOnly,  ///< Only the pieces that have such folders are measured.
};

struct SystemDataMeasurementProgress {
  SystemDataPiece piece;  ///< The one just measured.
  std::int64_t completedCount = 0;
  std::int64_t totalCount = 0;

  bool operator==(const SystemDataMeasurementProgress&) const = default;
};

/// Whoever can tell what "System Data" consists of.
class SystemDataBreakdownScanning {
 public:
  using ProgressHandler = std::function<void(const SystemDataMeasurementProgress&)>;

  virtual ~SystemDataBreakdownScanning() = default;

  /// Measures piece by piece on the calling thread, which is also told of each. If the task is cancelled, the
  /// pieces that were ready by then are the result.
  virtual SystemDataBreakdown breakdown(SystemDataMeasurementScope scope,
                                        const ProgressHandler& onProgress) const = 0;
};

/// Measures the real folders. Nothing is changed, no link is followed, and protected user data is never
/// looked into.
class SystemDataBreakdownScanner final : public SystemDataBreakdownScanning {
 public:
  /// How many items one piece may look at. What is beyond them makes its size a lower bound.
  static constexpr std::int64_t defaultItemBudgetPerPiece = 2'000'000;

  explicit SystemDataBreakdownScanner(const Path& homeDirectory, Path systemRoot = Path("/"),
                                      std::int64_t itemBudgetPerPiece = defaultItemBudgetPerPiece);

  SystemDataBreakdown breakdown(SystemDataMeasurementScope scope,
                                const ProgressHandler& onProgress) const override;

 private:
  HostFolders home_;
  Path systemRoot_;
  std::int64_t itemBudgetPerPiece_;
};
