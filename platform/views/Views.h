#pragma once

// All that a screen needs. GUIDE.md begins with three examples.

#include "views/Accessibility.h"
#include "views/Animation.h"
#include "views/Button.h"
#include "views/Canvas.h"
#include "views/Effects.h"
#include "views/Events.h"
#include "views/Fields.h"
#include "views/Focus.h"
#include "views/Indicators.h"
#include "views/Keys.h"
#include "views/Layout.h"
#include "views/Measuring.h"
#include "views/Menu.h"
#include "views/Presentation.h"
#include "views/Scroll.h"
#include "views/Selection.h"
#include "views/Shape.h"
#include "views/Stacks.h"
#include "views/Text.h"
#include "views/ViewContext.h"
