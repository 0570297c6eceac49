#pragma once

#include "TidewellUI/Session/ManualCleanupModel.h"
#include "views/View.h"

/// Notes that people have seen the `errorMessage` of the model, once it was painted. `shown` are its words,
/// if they stand on the page.
Modifier notesWarningSeen(std::shared_ptr<ManualCleanupModel> model, const std::optional<std::string>& shown);
