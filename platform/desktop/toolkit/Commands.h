#pragma once

class QMenu;
class QWidget;

/// The menu that `ApplicationMenu` fills.
QMenu& commandMenu();

/// Lets the keys of the commands work in this window, now and whenever the commands change.
void giveCommands(QWidget& window);
