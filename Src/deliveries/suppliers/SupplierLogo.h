#pragma once

#include <QString>

class QAction;
class QToolBar;

// Puts the supplier's name, with his logo where the chain has one, at the head of an order window's toolbar.
QAction* AddSupplierToolbarItem(QToolBar& Toolbar, int SupplierID);

// Fetches a picture from the chain, at most once a day. When that fails, the old one stays, if there is one.
void RefreshSupplierResourceFile(const QString& Folder, const QString& FileName);
