/*
 * Sorts the components, so the order they were given in doesn't matter.
 */
#include "CleanerCore/Comparison/DeltaBlameScanProvenance.h"

#include <algorithm>

DeltaBlameRootSetFingerprint DeltaBlameRootSetFingerprint::make(DeltaBlameRootSetFingerprint fields) {
  std::ranges::sort(fields.components);
  return fields;
}
