#pragma once

#include <string>

#include "views/View.h"

/// A part of a page: a title with examples below it.
View section(std::string title, View examples);

/// An example with its name below it.
View named(std::string name, View example);
