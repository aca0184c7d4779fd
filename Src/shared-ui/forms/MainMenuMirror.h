#pragma once

#include <QList>

#include <initializer_list>

class QAction;
class QMenu;
class TAction;

// The editor of a document covers the main window, and offers in a menu of its own what may be needed
// meanwhile. Without a main window these add nothing.

void AddMainActions(QMenu& Menu, std::initializer_list<const char*> Names);
void AddFundMenu(QMenu& Menu);
void AddReportsAndHelp(QMenu& Menu); // how each such menu ends

// These open a menu under the button of the action, wherever the mouse is.
void PopUpAtButton(QMenu& Menu, const TAction& Action);
void OfferAtButton(const TAction& Action, const QList<QAction*>& Choices);
