#pragma once

#include <QVariantMap>
#include <optional>
#include <vector>

#include "foundation/Path.h"

/// The desktop's own panel for files, which another program shows.
struct PortalPanel {
  /// "OpenFile" or "SaveFile".
  QString method;
  QString title;  ///< Two words or three: GNOME has no room for more.
  /// As the interface org.freedesktop.portal.FileChooser names them.
  QVariantMap options;

  /// Blocks until the user has chosen, while the rest of the program goes on. Empty when the user has
  /// cancelled, nothing where the desktop has no such panel.
  std::optional<std::vector<Path>> choose() const;

  /// A path as the options hold it.
  static QByteArray optionFor(const Path& place);
};
