#pragma once

#include <QImage>

#include "views/Canvas.h"

struct Image::Pixels {
  QImage image;
};
