#pragma once

#include <QDir>
#include <QFileInfoList>
#include <QStringList>

// Everything in a folder but the folder itself and its parent, hidden and system files included.
constexpr QDir::Filters AllEntries = QDir::AllEntries | QDir::NoDotAndDotDot | QDir::Hidden | QDir::System;

// A mask as users and settings write it: *.* means every file, with a dot in its name or without.
QStringList MaskFilter(const QString& Mask);

// All that matches a folder and a mask in one: "/home/ivan/*.xls".
QFileInfoList FindFiles(const QString& PathMask);
QStringList ListFileNames(const QString& PathMask); // without the folder

qint64 GetFileSizeByName(const QString& FileName); // raises for a file that isn't there

// Folders, with a separator at the end.
QString GetTempFolder(const QString& Default = {});
QString GetShellFolderPath(const QString& Name); // "Desktop", "Personal", "AppData", ... of the current user
