#pragma once

#include "TidewellUI/Session/DiskCapacitySnapshot.h"
#include "TidewellUI/SystemData/MacSystemDataModel.h"
#include "TidewellUI/SystemData/MacSystemDataRow.h"

/// What the page tells of.
struct MacSystemDataFacts {
  MacSystemDataModel::Phase phase = {};
  std::vector<SystemDataPiece> pieces = {};
  std::optional<SystemDataMeasurementProgress> progress = {};
  bool isMeasuringOtherAppData = false;
  /// Those that the pieces lie on, together.
  DiskCapacitySnapshot disks = {};
  MacSystemDataRowContext rows = {};
};
