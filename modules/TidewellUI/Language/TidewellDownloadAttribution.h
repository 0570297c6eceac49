#pragma once

#include <string>
#include <vector>

class Bundle;

/// Tells where the program was downloaded from, as the browser has noted it on the files.
namespace TidewellDownloadAttribution {

/// The addresses found on the bundle, its folders and its program, in this order.
std::vector<std::string> originURLs(const Bundle& bundle);

}  // namespace TidewellDownloadAttribution
