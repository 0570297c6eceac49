#pragma once

#include "TidewellUI/Insights/InsightReview.h"
#include "samples/Page/Sample.h"

/// The pages of large files, downloads, duplicates and installers.
std::vector<Sample> insightsSamples();

/// A report of groups of five equal files, to see whether their page stays quick.
std::shared_ptr<const InsightReview> manyDuplicates(int groupCount);
/// The same of a single group.
std::shared_ptr<const InsightReview> manyCopies(int copies);
