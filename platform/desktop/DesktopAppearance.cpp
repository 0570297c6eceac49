#include "desktop/DesktopAppearance.h"

#include <QApplication>
#include <QDBusArgument>
#include <QDBusVariant>
#include <QPalette>
#include <QTimer>
#include <cmath>

#include "desktop/toolkit/Appearance.h"
#include "desktop/toolkit/Bus.h"
#include "desktop/toolkit/X11.h"
#include "views/toolkit/ViewWidget.h"

namespace {

const QString service = "org.freedesktop.portal.Desktop";
const QString path = "/org/freedesktop/portal/desktop";
const QString interface = "org.freedesktop.portal.Settings";

const QString appearance = "org.freedesktop.appearance";
const QString gnome = "org.gnome.desktop.interface";
const QString gnomeContrast = "org.gnome.desktop.a11y.interface";
const QString kde = "org.kde.kdeglobals.KDE";

// Xfce's settings. It has no dark colours to choose, only themes, and the names of the dark ones say so.
const QString xfce = "org.xfce.Xfconf";
const QString xfcePath = "/org/xfce/Xfconf";
const QString xfceChannel = "xsettings";
const QString xfceTheme = "/Net/ThemeName";

DynamicTypeSize sizeFor(double textFactor) {
  const auto distance = [=](DynamicTypeSize size) { return std::abs(dynamicTypeFactor(size) - textFactor); };
  DynamicTypeSize nearest = DynamicTypeSize::large;
  for (int size = 0; size <= static_cast<int>(DynamicTypeSize::accessibility5); ++size) {
    const auto candidate = static_cast<DynamicTypeSize>(size);
    if (distance(candidate) < distance(nearest)) nearest = candidate;
  }
  return nearest;
}

template <class Value>
void set(Published<Value>& property, Value value) {
  if (*property != value) property = value;
}

/// What the desktop says of light and dark.
struct SaidScheme {
  enum Preference : unsigned { none, dark, light };
  unsigned preference = none;
  bool isThemeDark = false;

  ColorScheme scheme() const {
    const bool isDark = preference == dark || (preference == none && isThemeDark);
    return isDark ? ColorScheme::dark : ColorScheme::light;
  }
};

void change(const std::function<void(SaidScheme&)>& step) {
  static SaidScheme said;
  step(said);
  set(DesktopAppearance::shared().colorScheme, said.scheme());
}

void takeXfceTheme(const QVariantList& values) {
  const QString name = values.value(0).value<QDBusVariant>().variant().toString();
  change([&](SaidScheme& said) { said.isThemeDark = name.contains("dark", Qt::CaseInsensitive); });
}

void take(const QString& group, const QString& key, const QVariant& value) {
  DesktopAppearance& desktop = DesktopAppearance::shared();
  if (group == appearance && key == "color-scheme") {
    change([&](SaidScheme& said) { said.preference = value.toUInt(); });
  } else if (group == gnomeContrast && key == "high-contrast") {
    set(desktop.increasesContrast, value.toBool());
  } else if (group == gnome && key == "enable-animations") {
    set(desktop.reducesMotion, !value.toBool());
  } else if (group == gnome && key == "text-scaling-factor") {
    // Under X, the toolkit already enlarges whole windows by it.
    if (QGuiApplication::platformName() != "xcb") set(desktop.textSize, sizeFor(value.toDouble()));
  } else if (group == kde && key == "AnimationDurationFactor") {
    set(desktop.reducesMotion, value.toDouble() == 0);
  }
}

QDBusMessage questionForAll() {
  auto question = QDBusMessage::createMethodCall(service, path, interface, "ReadAll");
  question << QStringList{appearance, gnome, gnomeContrast, kde};
  return question;
}

void takeAll(const QVariantList& values) {
  if (values.isEmpty()) return;
  const auto groups = qdbus_cast<QMap<QString, QVariantMap>>(values.first());
  for (auto group = groups.begin(); group != groups.end(); ++group) {
    for (auto entry = group->begin(); entry != group->end(); ++entry)
      take(group.key(), entry.key(), entry.value());
  }
}

/// Hands the answer to `take`, before it returns if that comes soon: the first window should open in the
/// right colours. A short wait is worth it, but not the start of a service.
Task read(QDBusMessage question, void (*take)(const QVariantList&)) {
  constexpr int patience = 100;  // Milliseconds.
  const QDBusConnection session = QDBusConnection::sessionBus();
  const bool mayStartService = question.autoStartService();  // A copy would share this with `question`.
  question.setAutoStartService(false);
  const QDBusMessage answer = session.call(question, QDBus::Block, patience);
  if (answer.type() == QDBusMessage::ReplyMessage) {
    take(answer.arguments());
    co_return;
  }
  question.setAutoStartService(mayStartService);
  const bus::Reply reply = co_await bus::ask(session, question);
  if (reply) take(*reply);
}

void followXfceTheme() {
  static const Observation changes =
      bus::observe(QDBusConnection::sessionBus(), {xfce, xfcePath, xfce, "PropertyChanged"},
                   [](const QVariantList& values) {
                     if (values.size() == 3 && values[0] == xfceChannel && values[1] == xfceTheme)
                       takeXfceTheme(values.sliced(2));
                   });
  auto question = QDBusMessage::createMethodCall(xfce, xfcePath, xfce, "GetProperty");
  question << xfceChannel << xfceTheme;
  question.setAutoStartService(false);
  read(question, takeXfceTheme);
}

/// The toolkit enlarges whole windows by what the desktop asked for when the program began. Of later changes
/// it hears from GNOME and Xfce alone; where it doesn't follow, the texts do.
void followTextDensity() {
  static const auto excess = [] { return x11::textDensity().value_or(96) / qApp->devicePixelRatio(); };
  static const double excessAtFirst = excess();
  x11::followTextDensity([] {
    constexpr int untilToolkitKnows = 1000;  // Milliseconds.
    QTimer::singleShot(untilToolkitKnows, qApp,
                       [] { set(DesktopAppearance::shared().textSize, sizeFor(excess() / excessAtFirst)); });
  });
}

/// For the toolkit's own windows, such as file panels.
void colorToolkit(ColorScheme scheme) {
  const bool isDark = scheme == ColorScheme::dark;
  QPalette palette(isDark ? QColor(0x35, 0x35, 0x38) : QColor(0xEF, 0xEF, 0xEF));
  palette.setColor(QPalette::Highlight, QColor(0x2F, 0x6B, 0xC4));
  palette.setColor(QPalette::HighlightedText, Qt::white);
  QApplication::setPalette(palette);
}

}  // namespace

DesktopAppearance& DesktopAppearance::shared() {
  static DesktopAppearance& instance = *new DesktopAppearance;
  return instance;
}

void followAppearance() {
  followXfceTheme();
  followTextDensity();
  static const Observation changes = bus::observe(
      QDBusConnection::sessionBus(), {service, path, interface, "SettingChanged"},
      [](const QVariantList& values) {
        if (values.size() == 3)
          take(values[0].toString(), values[1].toString(), values[2].value<QDBusVariant>().variant());
      });
  read(questionForAll(), takeAll);
  const DesktopAppearance& desktop = DesktopAppearance::shared();
  colorToolkit(*desktop.colorScheme);
  static const Observation colors = desktop.colorScheme.observe(
      [](const ColorScheme&, const ColorScheme& scheme) { colorToolkit(scheme); });
}

Observation handDownAppearance(ViewWidget& widget) {
  const auto handDown = [&widget] {
    const DesktopAppearance& desktop = DesktopAppearance::shared();
    widget.set(Environment::colorScheme, *desktop.colorScheme);
    widget.set(Environment::reducesMotion, *desktop.reducesMotion);
    widget.set(Environment::increasesContrast, *desktop.increasesContrast);
    widget.set(Environment::dynamicTypeSize, *desktop.textSize);
  };
  handDown();
  return DesktopAppearance::shared().observe(handDown);
}
