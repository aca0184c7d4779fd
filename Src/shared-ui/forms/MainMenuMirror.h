#pragma once

#include <QPoint>

#include <initializer_list>

class QMenu;
class QWidget;
class TAction;

// The editor of a document covers the main window, and offers in a menu of its own what may be needed
// meanwhile. Without a main window these add nothing.

void AddMainActions(QMenu& Menu, std::initializer_list<const char*> Names);
void AddFundMenu(QMenu& Menu);
void AddReportsAndHelp(QMenu& Menu); // how each such menu ends

// Under the button of the action, wherever the mouse is.
QPoint UnderButton(const TAction& Action);
void PopUpAtButton(QMenu& Menu, const TAction& Action);
