#pragma once

/// The pages of details that need no more than their name.
///
/// Nearly all sources know of `MacCheckDetailRoute`, which only declares this: so a new page is quick to
/// build.
enum class MacCheckDetailPage { customFolders, trash, systemData };
