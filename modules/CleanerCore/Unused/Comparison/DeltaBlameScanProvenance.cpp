/*
 * Sorts the fingerprints, repeats kept, so that equal sets compare equal in any order.
 */
#include "CleanerCore/Unused/Comparison/DeltaBlameScanProvenance.h"

#include <algorithm>

DeltaBlameRootSetFingerprint DeltaBlameRootSetFingerprint::make(DeltaBlameRootSetFingerprint fields) {
  std::ranges::stable_sort(fields.components);
  return fields;
}
