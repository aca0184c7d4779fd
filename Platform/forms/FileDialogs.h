#pragma once

#include <QStringList>

#include <functional>

// The system's own dialogs for files and folders. An empty answer means that the user gave up.
//
//     const QString Path = AskSaveFile("Експорт", "Справка.xlsx", {"Таблици (*.xlsx)"});
//     if (Path.isEmpty())
//         return;
//
// The name of a file to save has an ending that the filters allow, and is asked about as it is then: write to
// just this path.
QString AskOpenFile(const QString& Title, const QString& Start = {}, const QStringList& Filters = {});
QStringList AskOpenFiles(const QString& Title, const QString& Start = {}, const QStringList& Filters = {});
QString AskSaveFile(const QString& Title, const QString& Start = {}, const QStringList& Filters = {});
QString AskFolder(const QString& Title, const QString& Start = {});

// Answers in place of the user: tests set it.
extern std::function<QStringList(const QString& Title, const QString& Start)> AnswerFileDialog;
