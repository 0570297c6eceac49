#pragma once

class QMenu;
class QWidget;

/// The menus that `ApplicationMenu` fills, for windows and for the status item.
QMenu& commandMenu();
QMenu& statusMenu();

/// Lets the keys of the commands work in this window, now and whenever the commands change, and those that
/// every window has: F10 opens its menu, Ctrl+W closes it.
void giveCommands(QWidget& window);
